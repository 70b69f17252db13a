import { useEffect, useRef } from 'react'
import { useSteady } from '#src/lib/use-steady.ts'
import { isSameRepository } from '../data/project-links.ts'

const MAX_ATTEMPTS = 3

type Attempts = { readonly name: string; isRunning: boolean; failed: number }

type RelinkOptions = {
  /** Full names; none until they are read. */
  readonly linked: readonly string[] | undefined
  readonly mirrored: string | undefined
  readonly canManage: boolean
  readonly link: (name: string) => Promise<void>
}

/** Links the repository again with which a project is kept in step, when somebody has taken it off its list. */
export function useMirrorRelink({ linked, mirrored, canManage, link }: RelinkOptions): void {
  const attempts = useRef<Attempts>(undefined)
  const steady = useSteady({ link })
  const isMissing =
    canManage &&
    linked !== undefined &&
    mirrored !== undefined &&
    !linked.some(name => isSameRepository(name, mirrored))
  useEffect(() => {
    if (!isMissing || mirrored === undefined) return
    if (attempts.current?.name !== mirrored) attempts.current = { name: mirrored, isRunning: false, failed: 0 }
    const current = attempts.current
    if (current.isRunning || current.failed >= MAX_ATTEMPTS) return
    current.isRunning = true
    steady
      .link(mirrored)
      .catch(() => void (current.failed += 1))
      .finally(() => void (current.isRunning = false))
  }, [isMissing, mirrored, linked, steady])
}
