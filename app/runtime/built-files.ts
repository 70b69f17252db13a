import { join } from 'node:path'

// The build puts the pages and the bridge script beside the folder of the main script.
export const PAGES_FOLDER: string = join(import.meta.dirname, '../renderer')
export const BRIDGE_SCRIPT: string = join(import.meta.dirname, '../bridge/bridge.cjs')
