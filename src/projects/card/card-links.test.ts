import { expect, test } from 'vitest'
import type { Card } from '#modules/card/data.ts'
import { attachableItems, cardRelations } from './card-links.ts'
import { cardOwnerLook } from './card-surroundings.ts'
import { cardOf } from './testing/cards.ts'

const ids = (cards: readonly Card[]) => cards.map(({ id }) => id)

test('a card can’t become a part of what is below it', () => {
  const cards = [cardOf('a'), cardOf('b', { parentId: 'a' }), cardOf('c', { parentId: 'b' }), cardOf('d')]
  const choices = (id: string) => {
    const card = cards.find(known => known.id === id)
    return card && ids(cardRelations(card, cards).parentChoices)
  }
  expect([choices('a'), choices('d')]).toEqual([['d'], ['a', 'b', 'c']])
})

test('parents in a circle are no parents to choose', () => {
  const a = cardOf('a', { parentId: 'b' })
  const cards = [a, cardOf('b', { parentId: 'a' }), cardOf('c')]
  expect(ids(cardRelations(a, cards).parentChoices)).toEqual(['c'])
})

test('blockers keep their order, and deleted ones are left out', () => {
  const a = cardOf('a', { blockedByIds: ['c', 'gone', 'b'] })
  const b = cardOf('b')
  const links = cardRelations(a, [a, b, cardOf('c')])
  expect([ids(links.blockedBy), ids(links.blockerChoices), links.hasAnyRelation]).toEqual([['c', 'b'], [], true])
  expect(ids(cardRelations(b, [a, b]).blocks)).toEqual(['a'])
})

test('a file and an output with the same id are two things', () => {
  const file = { kind: 'file', id: '1', name: 'log.txt' } as const
  const output = { kind: 'output', id: '1', name: 'Report' } as const
  expect(attachableItems(cardOf('a', { attachments: [file] }), [file, output])).toEqual([output])
})

test('an owner who left keeps a name', () => {
  const bot = { id: 'b1', name: 'Ada', kind: 'bot', madeBy: 'u9' } as const
  const look = (kind: 'person' | 'bot', id: string) =>
    cardOwnerLook({ owner: { kind, id } }, { people: [bot], whoIs: who => (who === 'b1' ? 'Ada' : undefined) })
  expect([look('bot', 'b1'), look('bot', 'b2'), look('person', 'u2')]).toEqual([
    { name: 'Ada', kind: 'bot', madeBy: 'someone' },
    { name: 'A bot', kind: 'bot' },
    { name: 'Someone', kind: 'person' },
  ])
})
