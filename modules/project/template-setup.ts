import { z } from '#core/zod.ts'
import { Fields } from '../environment/data.ts'
import { Instruction } from '../instructions/data.ts'
import { Trigger } from '../trigger/data.ts'

const { packages, secrets, setup, variables } = Fields.shape

const TemplateInstruction = Instruction.pick({ title: true, text: true, position: true })

const TemplateTrigger = Trigger.pick({
  name: true,
  what: true,
  postsIn: true,
  target: true,
  source: true,
  repeat: true,
}).extend({
  kind: z.enum(['schedule', 'change', 'check', 'github']),
  proposed: z.boolean().optional().describe('It starts as a proposal'),
})

const TemplateEnvironment = Fields.extend({
  setup: setup.default(''),
  packages: packages.default([]),
  variables: variables.default({}),
  secrets: secrets.default([]),
})

const TemplateModel = z.object({
  step: z.enum(['write', 'coordinator']).describe('What a thread works on, or what the project’s coordinator runs on'),
  model: z.string().regex(/^[\w.-]+\/[\w.:-]+$/),
  effort: z.enum(['low', 'medium', 'high']).optional(),
})

/** What a new project can start with. It never holds a secret's value. */
export type TemplateSetup = z.output<typeof TemplateSetup>
export const TemplateSetup = z.object({
  instructions: z.array(TemplateInstruction).default([]),
  triggers: z.array(TemplateTrigger).default([]),
  environments: z.array(TemplateEnvironment).default([]),
  models: z.array(TemplateModel).default([]),
})
