import { COMPOSER_MAX_CHARS } from '#src/backend/chat-commands.ts'

/** Adds a request to what is already written in a project's chat. */
export function appendToChatDraft(draft: string, text: string): string {
  const next = draft ? `${draft}\n\n${text}` : text
  const excess = next.length - COMPOSER_MAX_CHARS
  if (excess <= 0) return next
  throw new Error(
    `Your chat draft needs ${excess} fewer characters to add this request. Shorten it, then try again. Your draft is unchanged.`,
  )
}
