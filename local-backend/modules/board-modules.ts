import type { Module } from '../server/handlers.ts'

/** Boards, files, rights, money and operations. */
export const boardModules: readonly Module[] = []
