export type SetupStep = 'invite' | 'bot' | 'project'

/** The place whose history begins here. */
export type IntroPlace = {
  readonly name: string
  /** True for a chat with one person or bot. */
  readonly dm: boolean | 'group'
  readonly thread: boolean
  readonly composerLabel?: string
  /** Of the welcome channel: the server, the steps that are offered, and whether all are done. */
  readonly welcome?: { readonly serverName: string; readonly steps: readonly SetupStep[]; readonly allDone: boolean }
}

export function introTitle({ name, dm, thread, welcome }: IntroPlace): string {
  if (dm) return name
  if (welcome) return `Welcome to ${welcome.serverName}`
  return `Welcome to ${thread ? '' : '#'}${name}`
}

export function introSentence({ name, dm, thread, composerLabel, welcome }: IntroPlace): string {
  if (thread || (dm === true && composerLabel)) return 'This is the start of this thread.'
  if (dm === 'group') return `This is the start of the ${name} group.`
  if (dm) return `This is the start of your direct messages with ${name}.`
  if (!welcome) return 'This is the start of the channel.'
  if (welcome.allDone) return 'This is the start of the server.'
  if (welcome.steps.includes('invite')) return "Your server is ready. Here's how to get it going."
  return "This is the start of the server. Here's something to try."
}

export const isAllDone = (steps: readonly SetupStep[], done: readonly string[]): boolean =>
  steps.length > 0 && steps.every(step => done.includes(step))
