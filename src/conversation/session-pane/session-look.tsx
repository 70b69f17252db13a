import { type ReactNode, useMemo } from 'react'
import { SessionLookContext } from './session-contexts.ts'

type SessionLookProps = {
  readonly viewerId: string
  /** The row begins what one speaker says. */
  readonly first: boolean
  readonly children: ReactNode
}

/** Draws a row as one of a conversation between two. It isn't drawn again while others grow. */
export function SessionLook({ viewerId, first, children }: SessionLookProps) {
  const look = useMemo(() => ({ viewerId, first }), [viewerId, first])
  return <SessionLookContext value={look}>{children}</SessionLookContext>
}
