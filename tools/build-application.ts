import { buildDesktop } from './build-desktop.ts'
import { buildPages } from './build-pages.ts'

/** Builds the main process, what runs it here, and the pages. What hasn't changed stays. */
export const buildApplication = () => Promise.all([buildDesktop(), buildPages()])
