import { expect, test } from 'vitest'
import { usageSplits } from './usage-splits.ts'

const rows = (splits: ReturnType<typeof usageSplits>) =>
  Object.fromEntries(splits.map(({ id, rows: list }) => [id, list.map(({ label, micros }) => [label, micros])]))

test('what is too small to show goes, and the rest is told as a whole', () => {
  const tiny = Array.from({ length: 10 }, (_, index) => ({ model: `m${index}`, aiNeurons: 4000 }))
  const meters = [{ meter: 'aiNeurons', quantity: 40_000, costMicros: 40_000 }]
  expect(rows(usageSplits({ meters, breakdown: tiny }, 40_000))).toEqual({
    meters: [['Bot AI', 40_000]],
    projects: [['Bots outside projects', 40_000]],
    bots: [['Other bots', 40_000]],
  })
  expect(rows(usageSplits({ meters }, 60_000))).toEqual({
    meters: [
      ['Bot AI', 40_000],
      ['Not split yet', 20_000],
    ],
  })
  expect(rows(usageSplits({}, 60_000))).toEqual({ meters: [['Not split yet', 60_000]] })
  expect(usageSplits({}, 0)).toEqual([])
})

test('models share what AI costs; the time of sandboxes is told apart', () => {
  const breakdown = [
    { model: 'a', aiNeurons: 1000, sandboxSeconds: 3600 },
    { model: 'b', aiNeurons: 5000 },
    { model: 'a', aiNeurons: 1000 },
  ]
  expect(rows(usageSplits({ breakdown }, 177_000)).models).toEqual([
    ['Sandbox time', 100_000],
    ['b', 55_000],
    ['a', 22_000],
  ])
})

test.each([
  [7200, '2.0 hours'],
  [35_999, '10.0 hours'],
  [36_000, '10 hours'],
])('%d seconds are %s', (quantity, hours) => {
  const meters = [{ meter: 'sandboxSeconds', quantity, costMicros: 1_000_000 }]
  expect(usageSplits({ meters }, 1_000_000)[0]?.rows[0]?.detail).toBe(hours)
})
