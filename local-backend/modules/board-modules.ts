import type { Module } from '../server/handlers.ts'
import { billingModule } from './billing.ts'
import { changeModule } from './change.ts'
import { fileModule } from './file.ts'
import { healthModule } from './health.ts'
import { infrastructureModule } from './infrastructure.ts'
import { memoryModule } from './memory.ts'
import { opsModule } from './ops.ts'

/** Boards, files, rights, money and operations. */
export const boardModules: readonly Module[] = [
  billingModule,
  changeModule,
  fileModule,
  healthModule,
  infrastructureModule,
  memoryModule,
  opsModule,
]
