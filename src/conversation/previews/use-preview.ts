import { useEffect, useEffectEvent, useState } from 'react'
import { failureMessage } from '#src/backend/failure-message.ts'

export type Preview<Content> =
  | { readonly state: 'loading' }
  | { readonly state: 'ready'; readonly content: Content }
  | { readonly state: 'error'; readonly message: string }

const LOADING = { state: 'loading' } as const

/** Loads what a preview shows, once: give the component a key that names the file. */
export function usePreview<Content>(
  load: (signal: AbortSignal) => Promise<Content>,
  /** Said when the failure has no words of its own. */
  fallback: string,
): Preview<Content> {
  const [preview, setPreview] = useState<Preview<Content>>(LOADING)
  const start = useEffectEvent(load)
  const fail = useEffectEvent((error: unknown) =>
    setPreview({ state: 'error', message: failureMessage(error, fallback) }),
  )
  useEffect(() => {
    const controller = new AbortController()
    const { signal } = controller
    start(signal).then(
      content => signal.aborted || setPreview({ state: 'ready', content }),
      (error: unknown) => signal.aborted || fail(error),
    )
    return () => controller.abort()
  }, [])
  return preview
}
