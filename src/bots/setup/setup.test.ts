import { expect, test } from 'vitest'
import { sampleBot } from '#modules/testing/sample-rows.ts'
import { draftValuesOf, emptyDraft, fieldsToFill, typingFrames } from './draft-values.ts'
import { findMadeBot, newestBots } from './made-bot.ts'
import { type DraftScene, playDraft, restingPointer } from './play-draft.ts'
import { pointOverButton, pointOverField } from './pointer-place.ts'

const at = (day: number) => `2026-01-0${day}T00:00:00.000Z`
const bot = (id: string, createdAt: string, own = {}) =>
  sampleBot(id, { name: id, job: 'Sums up', createdAt, updatedAt: createdAt, ...own })

test('the newest bot that nobody knew is the one that was made', () => {
  const known = new Map([['old', at(1)]])
  const bots = [bot('old', at(5)), bot('first', at(2)), bot('second', at(3))]
  expect(findMadeBot(bots, known, undefined)?.id).toBe('second')
  expect(findMadeBot(bots.slice(0, 1), known, undefined)).toBeUndefined()
})

test('a bot counts as changed by its time or by what it says', () => {
  const edited = { id: 'b', name: 'b', prompt: 'Sums up' }
  const same = bot('b', at(1))
  const find = (changed: typeof same, known = at(1)) => findMadeBot([changed], new Map([['b', known]]), edited)?.id
  expect(find({ ...same, personality: undefined, face: undefined })).toBeUndefined()
  expect(find({ ...same, personality: 'Dry', face: undefined }, '')).toBe('b')
  expect(find({ ...same, personality: undefined, face: undefined, updatedAt: at(2) })).toBe('b')
})

test('of two states of a bot the newer one counts', () => {
  const [older, newer] = [bot('b', at(1)), bot('b', at(1), { updatedAt: at(2), name: 'New' })]
  expect(newestBots([older], [newer])).toEqual([newer])
  expect(newestBots([newer], [older])).toEqual([newer])
})

test('types short texts letter by letter, and long ones in larger steps', () => {
  expect(typingFrames('Name', 'Quip')).toEqual(['Q', 'Qu', 'Qui', 'Quip'])
  expect(typingFrames('Tone', 'Warm and brief')).toHaveLength(7)
  const job = typingFrames('Job', 'x'.repeat(400))
  expect([job.length, job.at(-1)?.length]).toEqual([18, 400])
  expect(typingFrames('Face', '')).toEqual([])
})

test('the pointer stays in the card, beside what it fills', () => {
  const card = { left: 100, top: 100, width: 400, height: 500 }
  const field = { left: 120, top: 150, width: 360, height: 40 }
  expect(pointOverField(card, field, 'Name', 0)).toEqual({ x: 44, y: 78.8 })
  expect(pointOverField(card, field, 'Job', 1)).toEqual({ x: 140, y: 78 })
  expect(pointOverField(card, undefined, 'Job', 1)).toEqual({ x: 120, y: 120 })
  expect(pointOverButton(card, { left: 420, top: 500, width: 60, height: 40 })).toEqual({ x: 304, y: 422 })
})

test('of a changed bot only what is new is cleared and typed', async () => {
  const start = draftValuesOf({ name: 'Quip', job: 'Sums up', personality: 'Dry', face: 'spark' })
  const target = { ...start, Tone: 'Warm' }
  expect(fieldsToFill(start, target, true)).toEqual(['Tone'])
  let scene: DraftScene = {
    values: emptyDraft,
    settled: false,
    phase: 'typing',
    hovered: false,
    pointer: restingPointer,
  }
  const tones = new Set<string>()
  await playDraft({
    start,
    target,
    isChange: true,
    show(change) {
      scene = change(scene)
      tones.add(scene.values.Tone)
      expect(scene.values).toEqual({ ...start, Tone: scene.values.Tone })
    },
    overField: () => ({ x: 0, y: 0 }),
    overButton: () => ({ x: 0, y: 0 }),
    wait: async () => {},
  })
  expect([...tones]).toEqual(['Dry', '', 'W', 'Wa', 'War', 'Warm'])
  expect(scene).toMatchObject({ phase: 'done', pointer: { visible: false, pulseKey: 2 } })
})
