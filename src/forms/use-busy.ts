import { useRef, useState } from 'react'

/** Runs one thing at a time, however often it is asked for, and tells whether it runs. Others are answered nothing. */
export function useBusy<Args extends readonly unknown[], Answer>(run: (...args: Args) => Promise<Answer>) {
  const [isBusy, setBusy] = useState(false)
  const isRunning = useRef(false)
  const start = async (...args: Args): Promise<Answer | undefined> => {
    if (isRunning.current) return undefined
    isRunning.current = true
    setBusy(true)
    try {
      return await run(...args)
    } finally {
      isRunning.current = false
      setBusy(false)
    }
  }
  return [isBusy, start] as const
}
