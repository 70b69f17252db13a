import { mkdirSync, readFileSync, writeFileSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { app } from 'electron'
import {
  BACKENDS,
  chooseBackend,
  debuggingPortOf,
  isBackendName,
  labelOf,
  markOf,
  profileSuffix,
  type BackendName,
} from './backend-choice.ts'

const FLAG = '--quorvex-backend='
/** The exit code at which a supervising process starts the application again. */
const START_AGAIN = 75

const savedFile = join(app.getPath('appData'), 'harborloom Dev backend.json')

const choice = chooseBackend({
  packaged: app.isPackaged,
  built: BACKENDS.production.url,
  flag: process.argv.find(argument => argument.startsWith(FLAG))?.slice(FLAG.length),
  env: process.env.QUORVEX_BACKEND_URL,
  saved: app.isPackaged ? undefined : readSaved(),
})

/** The base of every request to the backend, without a slash at its end. */
export const HOME: string = choice.url
export const backendName: BackendName | undefined = choice.name
export const backendLabel: string = labelOf(choice)
export const backendMark: string = markOf(choice)
export const debuggingPort: number = debuggingPortOf(choice, app.isPackaged, process.env.QUORVEX_DEBUG_PORT)
export const windowArguments: readonly string[] = app.isPackaged ? [] : [`--quorvex-backend-url=${HOME}`]

/** The profile folder of a developer's build. */
export const userDataFor = (folder: string): string => folder + profileSuffix(choice)

/** Tells a developer which backend and port a window belongs to. */
export function backendTitle(title: string): string {
  const live = HOME === BACKENDS.production.url ? ' (live data)' : ''
  const port = debuggingPort ? ` · port ${debuggingPort}` : ''
  return `${title} · ${backendLabel}${live}${port}`
}

/** Starts the application again with another backend. */
export function switchBackend(name: BackendName): void {
  if (app.isPackaged || name === backendName) return
  mkdirSync(dirname(savedFile), { recursive: true })
  writeFileSync(savedFile, `${JSON.stringify({ backend: name })}\n`)
  if (process.env.QUORVEX_DEV_SUPERVISED) return app.exit(START_AGAIN)
  const others = process.argv.slice(1).filter(argument => !argument.startsWith(FLAG))
  app.relaunch({ args: [...others, FLAG + name] })
  app.exit(0)
}

function readSaved(): string | undefined {
  try {
    const { backend } = JSON.parse(readFileSync(savedFile, 'utf8'))
    return isBackendName(backend) ? backend : undefined
  } catch {
    return undefined // nothing chosen yet
  }
}
