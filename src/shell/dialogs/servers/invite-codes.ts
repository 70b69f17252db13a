const IN_LINK = /\/(?:invite|i)\/([a-z\d]+)\/?$/i
const ALONE = /^[a-z\d]{6,32}$/i

/** The code that a pasted link ends with, or that was typed by itself; null when it is neither. */
export function parseInviteCode(text: string): string | null {
  const trimmed = text.trim()
  return IN_LINK.exec(trimmed)?.[1] ?? (ALONE.test(trimmed) ? trimmed : null)
}

export const badInviteCodeText = "That doesn't look like an invite link or code."
