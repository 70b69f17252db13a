import { useRef, useState } from 'react'

/** Runs one thing at a time, however often it is asked for, and tells whether it runs. */
export function useBusy<Args extends readonly unknown[]>(run: (...args: Args) => Promise<void>) {
  const [isBusy, setBusy] = useState(false)
  const isRunning = useRef(false)
  const start = async (...args: Args) => {
    if (isRunning.current) return
    isRunning.current = true
    setBusy(true)
    try {
      await run(...args)
    } finally {
      isRunning.current = false
      setBusy(false)
    }
  }
  return [isBusy, start] as const
}
