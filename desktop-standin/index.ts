import './app/shell-process.ts'
import * as electron from './electron.ts'
import { strict } from './strict.ts'

/** The stand-in as `electron`: each API by its name, and all of them as one object for packages that want that. */
export * from './electron.ts'
export default strict('electron', { ...electron })
