import type { Bot } from '#modules/bot/data.ts'

export type HelperRole = 'reviewer' | 'sre'

const roleWords: Readonly<Record<HelperRole, RegExp>> = {
  reviewer: /\b(?:review|reviewer|code\s*review|pr\s*review)\b/i,
  sre: /\b(?:sre|site\s*reliability|on-call|oncall|main\s*health|incident|ops)\b/i,
}

type Candidate = Pick<Bot, 'id' | 'name' | 'job' | 'paused'>

/** The bot that does a role's work: the preferred one, else one named for it, else one whose job tells of it. */
export function pickHelperBot<Helper extends Candidate>(
  bots: readonly Helper[] | undefined,
  role: HelperRole,
  preferredId?: string,
): Helper | undefined {
  const awake = (bots ?? []).filter(({ paused }) => !paused)
  const words = roleWords[role]
  return (
    awake.find(({ id }) => id === preferredId) ??
    awake.find(({ name }) => words.test(name)) ??
    // The jobs of helpers name each other.
    awake.find(({ name, job }) => words.test(job) && !Object.values(roleWords).some(other => other.test(name)))
  )
}
