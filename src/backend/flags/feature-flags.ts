import { useCallback, useEffect, useMemo, useRef, useState } from 'react'
import {
  inspect,
  isDevelopment,
  isDevToolsOpen,
  overrides,
  resetOverrides,
  setDevToolsOpen,
  setOverride,
  shareUrl,
  takeFlags,
} from './dev-flags.ts'
import { fetchFlags, type FlagScope } from './fetch-flags.ts'
import { initialFlags, type FlagKey } from './flag-catalogue.ts'
import { mergeFlags } from './flag-overrides.ts'
import { useStore } from '#src/lib/use-store.ts'
import { repeatedRead } from '#src/records/repeated-read.ts'

/** Which features are on for a server and a project. An answer holds until a newer one comes, also while offline. */
export function useFeatureFlags({ serverId, projectId }: FlagScope = {}) {
  const [remote, setRemote] = useState(initialFlags)
  const [loading, setLoading] = useState(true)
  const [askedFor, setAskedFor] = useState<string>()
  const request = useRef<AbortController>(undefined)

  /** Tells whether the backend has answered; nothing when it was asked anew meanwhile. */
  const refresh = useCallback(async () => {
    request.current?.abort()
    const { signal } = (request.current = new AbortController())
    const answer = await fetchFlags({ serverId, projectId }, signal)
    if (signal.aborted) return undefined
    if (answer) setRemote(answer)
    setAskedFor(serverId)
    setLoading(false)
    return answer !== undefined
  }, [serverId, projectId])

  useEffect(() => {
    const repeats = repeatedRead(() => ask())
    const ask = () => {
      repeats.asked()
      void refresh().then(isAnswered => {
        if (isAnswered) repeats.answered()
        else if (isAnswered === false) repeats.tryLater()
      })
    }
    ask()
    window.addEventListener('focus', ask)
    window.addEventListener('online', ask)
    return () => {
      request.current?.abort()
      repeats.stop()
      window.removeEventListener('focus', ask)
      window.removeEventListener('online', ask)
    }
  }, [refresh])

  useEffect(() => takeFlags(remote), [remote])

  const allOverrides = useStore(overrides)
  const isOpen = useStore(isDevToolsOpen)
  return useMemo(() => {
    const isDev = isDevelopment(remote)
    const own = isDev ? allOverrides : {}
    const flags = mergeFlags(remote.flags, own)
    const isOn = (key: FlagKey) => flags.some(flag => flag.key === key && flag.effective)
    return {
      flags,
      enabled: { changes: isOn('changes'), health: isOn('health'), infrastructure: isOn('infrastructure') },
      overrideCount: Object.keys(own).length,
      isDev,
      environment: remote.environment,
      loading,
      /** The backend has told them, and was asked about this server. Until then those of the last one hold. */
      known: remote !== initialFlags && askedFor === serverId,
      refresh: async () => {
        await refresh()
      },
      devToolsOpen: isDev && isOpen,
      setDevToolsOpen,
      setOverride,
      resetAll: resetOverrides,
      /** Of the address as it is when somebody asks. */
      get shareUrl() {
        return shareUrl()
      },
      inspect: () => inspect(remote),
    }
  }, [remote, allOverrides, isOpen, loading, askedFor, serverId, refresh])
}

export type FeatureFlags = ReturnType<typeof useFeatureFlags>
