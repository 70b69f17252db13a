import { useEffect, useState } from 'react'
import { LoadingScreen } from './loading-screen.tsx'

const SLOW_AFTER_MS = 4000

/** Shown while nobody knows who is signed in. */
export function SessionWaitScreen() {
  const [slow, setSlow] = useState(false)
  useEffect(() => {
    const timer = setTimeout(() => setSlow(true), SLOW_AFTER_MS)
    return () => clearTimeout(timer)
  }, [])
  return <LoadingScreen slow={slow} />
}
