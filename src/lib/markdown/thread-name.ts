import { previewText } from './plain-text.ts'

const MAX_LENGTH = 80

/** A thread is called as the message that it began with. */
export const threadName = (text: string): string =>
  Array.from(previewText(text)).slice(0, MAX_LENGTH).join('').trimEnd() || 'Thread'
