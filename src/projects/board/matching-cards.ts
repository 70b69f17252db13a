import type { Card } from '#modules/card/data.ts'

/** The cards that a search finds; all without one. */
export function matchingCards(cards: readonly Card[], search: string): readonly Card[] {
  const query = search.trim().toLowerCase()
  return query ? cards.filter(card => textsOf(card).some(text => text.toLowerCase().includes(query))) : cards
}

const textsOf = ({ key, external, title, intent, body, priority, tags }: Card) => [
  key,
  external?.key ?? '',
  title,
  intent,
  body,
  priority,
  ...tags,
]
