import { expect, test } from 'vitest'
import { sampleOpsData } from '../testing/sample-ops-data.ts'
import { errorFigures } from './error-figures.ts'
import { latencyPoints } from './triage-figures.ts'

const { errors, hourlyErrorTotals, triage } = sampleOpsData

test('one surface counts the hours of its own errors, also of resolved ones', () => {
  const all = errorFigures(errors, hourlyErrorTotals, 'all')
  expect(all.hours[22]).toEqual({ hour: '22h', events: hourlyErrorTotals[22] })
  expect(all).toMatchObject({ openEvents: '23', summary: '1 open issue · 9 affected · 1 new', highestHour: 30 })
  const web = errorFigures(errors, hourlyErrorTotals, 'web')
  expect(web).toMatchObject({ openEvents: '0', summary: 'No unresolved issues in this view.' })
  expect(web.hours[22]?.events).toBe(30)
})

test('a run that is slower than the chart is high has no point', () => {
  expect(latencyPoints(triage.items, 1500)).toEqual([{ run: '1', primary: 820 }, { run: '2' }])
  expect(latencyPoints(triage.items, 16_000)[1]).toEqual({ run: '2', fallback: 2400 })
})
