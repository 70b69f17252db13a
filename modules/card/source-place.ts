const KINDS = ['channel', 'dm', 'project'] as const

export type SourcePlace = { readonly kind: (typeof KINDS)[number]; readonly id: string }

/** The place of the chat message that a card was made from. A bare id is a channel's. */
export function parseSourcePlace(text: string): SourcePlace | undefined {
  const place = text.trim()
  const kind = KINDS.find(known => place.startsWith(`${known}:`))
  const id = kind ? place.slice(kind.length + 1).trim() : place
  return id ? { kind: kind ?? 'channel', id } : undefined
}

/** Says where a card came from. */
export function sourcePlaceLabel(placeId: string | undefined, label: string): string {
  const name = label.trim()
  const kind = parseSourcePlace(placeId ?? '')?.kind
  if (kind === 'dm') return `From ${name || 'direct message'}`
  if (kind === 'project') return `From ${name || 'project'} chat`
  if (!name) return 'From chat message'
  return name.startsWith('#') ? `From ${name}` : `From #${name}`
}
