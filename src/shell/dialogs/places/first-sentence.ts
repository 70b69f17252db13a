/** On one line. Without an end it is the whole text. */
export function firstSentence(text: string): string {
  const line = text.replace(/\s+/g, ' ').trim()
  return /^.*?[.!?](?= |$)/.exec(line)?.[0] ?? line
}
