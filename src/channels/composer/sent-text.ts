import { NAMESPACED_COMMAND } from '#src/backend/chat-commands.ts'
import { parseBotCommand } from '#src/lib/parse-bot-command.ts'

const GIF_COMMAND = /^\/gif(?:\s+([^]*))?$/i
const POLL_COMMAND = /^\/poll$/i

export const isBotCommand = (text: string): boolean => parseBotCommand(text) !== undefined

/** Words, and not just the beginning of a command for a bot. */
export const saysSomething = (text: string): boolean => text.trim() !== '' && parseBotCommand(text)?.job !== ''

/** What the composer makes of a text that is sent, apart from sending it. */
export type ComposerCommand = { readonly kind: 'gif'; readonly word: string } | { readonly kind: 'poll' }

export function parseComposerCommand(text: string): ComposerCommand | undefined {
  const gif = GIF_COMMAND.exec(text)
  if (gif) return { kind: 'gif', word: gif[1]?.trim() ?? '' }
  return POLL_COMMAND.test(text) ? { kind: 'poll' } : undefined
}

/** Commands leave the composer at once; a message stays until it is on its way. */
export const isClientCommand = (text: string): boolean => text.startsWith('/') && !NAMESPACED_COMMAND.test(text)
