import type { Module } from '../server/handlers.ts'

/** Code and work. */
export const codeModules: readonly Module[] = []
