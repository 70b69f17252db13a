import { useSyncExternalStore } from 'react'
import { createListeners } from '../listeners.ts'
import { isSameDay } from './format-time.ts'

const MINUTE_MS = 60_000

const minutes = createListeners()
let timer: ReturnType<typeof setTimeout> | undefined

/** Ticks as a minute begins, and with it the day. */
function waitForMinute() {
  timer = setTimeout(
    () => {
      waitForMinute()
      minutes.tell()
    },
    MINUTE_MS - (Date.now() % MINUTE_MS),
  )
}

/** All listen to one clock, which stands still while nobody does. */
function onMinute(listener: () => void) {
  if (minutes.count() === 0) waitForMinute()
  const stop = minutes.add(listener)
  return () => {
    stop()
    if (minutes.count() === 0) clearTimeout(timer)
  }
}

/** What is told of a time as of now, such as an age. The component is drawn anew only when that changes. */
export const useClock = <Told extends string | number | boolean>(tell: () => Told): Told =>
  useSyncExternalStore(onMinute, tell)

/** The time in whole minutes, in milliseconds. */
export const useMinuteClock = (): number => useClock(() => Date.now() - (Date.now() % MINUTE_MS))

let today = new Date()
const readToday = () => {
  const now = new Date()
  if (!isSameDay(today, now)) today = now
  return today
}

/** Some time of today. The same date for as long as the day lasts. */
export const useToday = (): Date => useSyncExternalStore(onMinute, readToday)
