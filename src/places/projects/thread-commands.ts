import { cutText } from '#src/lib/cut-text.ts'

/** What a person can begin from a thread by a word at the start of a message. */
const choices = [
  { id: 'side', label: 'Side question', command: '/btw <question>', fill: '/btw ' },
  { id: 'fork', label: 'Fork this thread', command: '/fork <what to try>', fill: '/fork ' },
] as const

export type SlashChoice = (typeof choices)[number]

export type ThreadCommand =
  | { readonly kind: 'side'; readonly question: string }
  | { readonly kind: 'fork'; readonly words?: string }
  | { readonly kind: 'message'; readonly text: string }

export function parseThreadCommand(text: string): ThreadCommand {
  const question = /^\/(?:side|btw)\s+([^]+)$/.exec(text.trim())?.[1]?.trim()
  if (question) return { kind: 'side', question }
  const fork = /^\/fork(?:\s([^]*))?$/.exec(text.trim())
  if (!fork) return { kind: 'message', text }
  const words = fork[1]?.trim()
  return { kind: 'fork', ...(words && { words }) }
}

/** What a command that is being typed may become. */
export function slashChoices(text: string): readonly SlashChoice[] {
  const typed = /^\/([a-z]*)$/.exec(text)?.[1]
  if (typed === undefined) return []
  return choices.filter(({ id, fill }) => fill.slice(1).startsWith(typed) || (id === 'side' && id.startsWith(typed)))
}

const MAX_TITLE = 200

export const forkTitle = (title: string): string => cutText(`Fork of ${title}`, MAX_TITLE)

/** Cut at the end of a word where that leaves more than half. */
export function shortTitle(text: string, limit = 80): string {
  const trimmed = text.trim()
  if (trimmed.length <= limit) return trimmed
  const start = cutText(trimmed, limit - 1)
  const blank = start.lastIndexOf(' ')
  return `${(blank > limit / 2 ? start.slice(0, blank) : start).trimEnd()}…`
}

export const threadTitleFromText = (text: string): string => shortTitle(text.trim().split('\n', 1)[0] ?? '')
