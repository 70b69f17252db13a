import type { Module } from '../server/handlers.ts'

/** Bots and conversation. */
export const talkModules: readonly Module[] = []
