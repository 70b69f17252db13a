import { strict } from '../strict.ts'

type Offered = 'addExtraParameter' | 'getParameters' | 'removeExtraParameter' | 'start'

const parameters: Record<string, string> = {}

/** Only keeps what a report would carry: this process writes no crash files. */
export const crashReporter = strict<Pick<Electron.CrashReporter, Offered>>('crashReporter', {
  start: ({ extra = {} }) => void Object.assign(parameters, extra),
  addExtraParameter: (key, value) => void (parameters[key] = value),
  removeExtraParameter(key) {
    delete parameters[key]
  },
  getParameters: () => ({ ...parameters }),
})
