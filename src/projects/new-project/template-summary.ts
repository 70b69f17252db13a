import type { ProjectTemplate } from '#modules/project/data.ts'

/** What a project gets from a template, such as "2 instructions · 1 schedule · environment". */
export function templateSetupText({ setup }: Pick<ProjectTemplate, 'setup'>): string {
  const { instructions, triggers, environments, models } = setup
  const parts = [
    counted(instructions.length, 'instruction'),
    counted(triggers.length, 'schedule'),
    environments.length > 0 && 'environment',
    counted(models.length, 'model'),
  ]
  return parts.filter(Boolean).join(' · ') || 'Blank setup'
}

const counted = (count: number, what: string) => count > 0 && `${count} ${what}${count === 1 ? '' : 's'}`
