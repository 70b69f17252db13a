import { useEffect } from 'react'
import { useRouter } from '@tanstack/react-router'
import { useRecordsCache } from '#src/records/records-binding.tsx'

/** Lets the router warm places for whoever is signed in. */
export function WarmersConnection() {
  const { connectWarmers } = useRouter().options.context
  const records = useRecordsCache()
  useEffect(() => {
    let isWanted = true
    // The contracts of many modules come with it, none of which the first screen needs.
    void import('./live-warmers.ts').then(({ liveWarmers }) => {
      if (isWanted) connectWarmers(liveWarmers(records))
    })
    return () => {
      isWanted = false
      connectWarmers(null)
    }
  }, [connectWarmers, records])
  return null
}
