import type { Module } from '../server/handlers.ts'
import { bindingModule } from './binding.ts'
import { environmentModule } from './environment.ts'
import { gitHostModule } from './git-host.ts'
import { instructionsModule } from './instructions.ts'
import { mirrorModule } from './mirror.ts'
import { outputModule } from './output.ts'
import { pullRequestModule } from './pull-request.ts'
import { reviewModule } from './review.ts'
import { threadModule } from './thread.ts'
import { triggerModule } from './trigger.ts'

/** Code and work. */
export const codeModules: readonly Module[] = [
  bindingModule,
  environmentModule,
  gitHostModule,
  instructionsModule,
  mirrorModule,
  outputModule,
  pullRequestModule,
  reviewModule,
  threadModule,
  triggerModule,
]
