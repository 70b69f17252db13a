import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test, vi } from 'vitest'
import { changesOf } from '../server/change.ts'
import { openStore } from '../server/store.ts'
import { definePlay, runPlays } from './plays.ts'

const said: string[] = []
const talk = definePlay('talk', ({ words }: { words: readonly string[] }) =>
  words.map(word => ({ afterMs: 1000, run: () => word !== 'stop' && said.push(word) })),
)

function stage() {
  const folder = mkdtempSync(join(tmpdir(), 'plays-'))
  onTestFinished(() => rmSync(folder, { recursive: true }))
  return (pace: number) => {
    const store = openStore(join(folder, 'data.jsonl'))
    const change = changesOf(store)
    const stop = runPlays(store, change, pace)
    return { store, change, close: () => (stop(), store.close()) }
  }
}

test('a play runs step by step, goes on after a restart, and ends when it is told to', async () => {
  const open = stage()
  const first = open(0.02)
  first.change(context => {
    talk.begin(context, 'a', { words: ['one', 'two', 'stop', 'never'] })
    talk.begin(context, 'b', { words: ['silent'] })
    talk.end(context, 'b')
  })
  await vi.waitFor(() => expect(said).toEqual(['one']), { interval: 5 })
  first.close()
  const second = open(0.001)
  await vi.waitFor(() => expect(talk.isOn(second.store, 'a')).toBe(false))
  second.close()
  expect(said).toEqual(['one', 'two'])
})

test('what fell due while the computer slept comes soon after', () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const { store, change, close } = stage()(3600)
  change(context => talk.begin(context, 'c', { words: ['late'] }))
  vi.setSystemTime(Date.now() + 8 * 3_600_000) // no timer runs meanwhile
  vi.advanceTimersByTime(60_000)
  expect(talk.isOn(store, 'c')).toBe(false)
  close()
})

test('what can’t be kept on a full disk is done once there is room', () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const write = vi.fn().mockImplementationOnce(() => {
    throw Object.assign(new Error('No space is left'), { code: 'ENOSPC' })
  })
  const daily = definePlay('daily', () => [{ afterMs: 1000, run: () => void write() }])
  const { store, change, close } = stage()(1)
  change(context => daily.begin(context, 'd', {}))
  vi.advanceTimersByTime(1000)
  expect(daily.isOn(store, 'd')).toBe(true)
  vi.advanceTimersByTime(10_000)
  expect(write).toHaveBeenCalledTimes(2)
  expect(daily.isOn(store, 'd')).toBe(false)
  close()
})
