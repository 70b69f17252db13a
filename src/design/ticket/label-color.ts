const COLORS = ['blue', 'teal', 'green', 'amber', 'pink'] as const

const FNV_OFFSET = 2166136261
const FNV_PRIME = 16777619

/** The colour that belongs to a label's text: the same one however it is written. */
export function labelColor(text: string): (typeof COLORS)[number] {
  let hash = FNV_OFFSET
  for (const byte of new TextEncoder().encode(text.trim().toLowerCase())) hash = Math.imul(hash ^ byte, FNV_PRIME)
  return COLORS[(hash >>> 0) % COLORS.length] ?? 'blue'
}
