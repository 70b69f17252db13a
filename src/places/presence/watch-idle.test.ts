import { expect, test } from 'vitest'
import { watchIdle } from './watch-idle.ts'

const MINUTE = 60_000

function start(quietMs?: () => Promise<number>) {
  const target = new EventTarget()
  const turns: boolean[] = []
  let time = 0
  let check = () => {}
  const watch = watchIdle({
    onChange: idle => turns.push(idle),
    quietMs,
    target,
    now: () => time,
    every(next) {
      check = next
      return () => {
        check = () => {}
      }
    },
  })
  const after = async (ms: number) => {
    time += ms
    check()
    await new Promise(resolve => setTimeout(resolve))
  }
  return { watch, turns, after, touch: () => target.dispatchEvent(new Event('keydown')) }
}

test('after five minutes without input the person has left, until they touch something', async () => {
  const { watch, turns, after, touch } = start()
  await after(5 * MINUTE - 1)
  expect(watch.idle()).toBe(false)
  await after(1)
  await after(MINUTE)
  touch()
  touch()
  expect(turns).toEqual([true, false])
  watch.stop()
  await after(10 * MINUTE)
  touch()
  expect(turns).toEqual([true, false])
})

test('who works in another application is there; a desktop that can’t tell leaves it to the page', async () => {
  const answers = [async () => 1000, () => Promise.reject(new Error('No answer'))]
  const busy = start(() => answers[0]?.() ?? Promise.resolve(0))
  await busy.after(10 * MINUTE)
  expect(busy.watch.idle()).toBe(false)
  answers.shift()
  await busy.after(MINUTE)
  expect(busy.watch.idle()).toBe(true)
})
