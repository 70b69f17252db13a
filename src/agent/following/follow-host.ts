import type { Stop } from '#src/lib/listeners.ts'
import type { FollowLayout, FollowPlace } from './follow-messages.ts'

/** How follow mode reads and sets where the page is and what stands beside each other there. */
export type FollowHost = {
  readonly getRoute: () => string
  readonly getPlace: () => FollowPlace
  readonly getLayout: () => FollowLayout
  /** Shows what is given, for as long as somebody is followed. */
  readonly applyLayout: (layout: FollowLayout) => void
  readonly restoreLayout: (layout: FollowLayout) => void
  readonly navigate: (route: string) => void
}

let current: FollowHost | undefined

export const followHost = (): FollowHost | undefined => current

export function setFollowHost(host: FollowHost): Stop {
  current = host
  return () => {
    if (current === host) current = undefined
  }
}

/** Nothing is shared from private places, nor while nobody can tell where the page is. */
export const isSharing = (): boolean => current !== undefined && current.getPlace().kind !== 'private'
