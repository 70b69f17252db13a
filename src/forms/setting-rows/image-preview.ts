import { useEffect, useRef, useState } from 'react'

type Preview = {
  /** The picked file, as the page can show it. */
  readonly address: string
  /** The saved picture at that time. */
  readonly over?: string
}

/**
 * The picture that a setting shows: the picked one at once, and the saved one as soon as it is there, so that it never
 * blanks in between.
 */
export function useImagePreview(saved: string | undefined) {
  const [preview, setPreview] = useState<Preview>()
  const [failed, setFailed] = useState<string>()
  const latest = useRef<Preview>(undefined)

  const show = (next: Preview | undefined) => {
    latest.current = next
    setPreview(next)
  }
  const drop = (dropped: Preview | undefined) => {
    if (latest.current === dropped) show(undefined)
  }

  useEffect(() => (preview ? () => URL.revokeObjectURL(preview.address) : undefined), [preview])

  useEffect(() => {
    if (!preview || !saved || saved === preview.over) return undefined
    const image = new Image()
    const loading = new AbortController()
    const swap = () => drop(preview)
    for (const end of ['load', 'error']) image.addEventListener(end, swap, { signal: loading.signal })
    image.fetchPriority = 'high' // the browser holds back what isn't on the page while streams are open
    image.src = saved
    return () => loading.abort()
  }, [preview, saved])

  return {
    shown: preview?.address ?? (saved === failed ? undefined : saved),
    /** Shows a file while it is saved; false means that this failed. */
    pick: async (file: File, save: (file: File) => unknown) => {
      const picked: Preview = { address: URL.createObjectURL(file), over: saved }
      setFailed(undefined)
      show(picked)
      if ((await save(file)) === false) drop(picked)
    },
    clear: () => {
      setFailed(undefined)
      show(undefined)
    },
    /** The shown picture couldn't be loaded. */
    fail: () => (preview ? drop(preview) : setFailed(saved)),
  }
}
