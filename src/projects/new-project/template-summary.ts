import type { ProjectTemplate } from '#modules/project/data.ts'
import { counted } from '#src/lib/counted.ts'

/** What a project gets from a template, such as "2 instructions · 1 schedule · environment". */
export function templateSetupText({ setup }: Pick<ProjectTemplate, 'setup'>): string {
  const { instructions, triggers, environments, models } = setup
  const parts = [
    countedIfAny(instructions.length, 'instruction'),
    countedIfAny(triggers.length, 'schedule'),
    environments.length > 0 && 'environment',
    countedIfAny(models.length, 'model'),
  ]
  return parts.filter(Boolean).join(' · ') || 'Blank setup'
}

const countedIfAny = (count: number, what: string) => count > 0 && counted(count, what)
