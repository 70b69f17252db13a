import { procedureBuilder } from '../runtime/procedure.ts'
import type { stores } from '../stores/stores.ts'

/** The beginning of every procedure of the application: only the main window may call it. */
export const procedure = procedureBuilder<typeof stores>().trust('window:main')
