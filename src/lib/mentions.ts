/** Ends a mentioned name: `@ann.` at the end of a sentence names Ann, `@ann.b` and `@anna` don't. */
export const MENTION_BOUNDARY = String.raw`(?!\.?[\p{L}\p{N}_-])`

export const mentionsName = (name: string, text: string): boolean =>
  text.includes('@') && new RegExp(`@${escapeRegExp(name)}${MENTION_BOUNDARY}`, 'iu').test(text)

const escapeRegExp = (text: string) => text.replace(/[.*+?^${}()|[\]\\]/g, String.raw`\$&`)
