import { strict } from '../strict.ts'

const switches = new Map<string, string>()
for (const argument of process.argv.slice(2)) {
  const [, name, value = ''] = /^--([^=]+)=?(.*)$/s.exec(argument) ?? []
  if (name) switches.set(name, value)
}

export const commandLine = strict<Pick<Electron.CommandLine, 'appendSwitch' | 'getSwitchValue' | 'hasSwitch'>>(
  'app.commandLine',
  {
    appendSwitch: (name, value = '') => void switches.set(name, value),
    getSwitchValue: name => switches.get(name) ?? '',
    hasSwitch: name => switches.has(name),
  },
)

/** The switches that also concern the stand-in's browser. */
export const debuggingSwitches = (): string[] =>
  [...switches].filter(([name]) => name.startsWith('remote-debugging-')).map(([name, value]) => `--${name}=${value}`)
