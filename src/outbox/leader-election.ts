import type { Stop } from '#src/lib/listeners.ts'
import { broadcastLeaderElection } from './broadcast-leader-election.ts'
import { leadership } from './leadership.ts'

/** Among all windows of the application, one per name leads. */
export interface LeaderElection {
  requestLeadership(): Promise<boolean>
  releaseLeadership(): void
  isLeader(): boolean
  onLeadershipChange(listener: (leads: boolean) => void): Stop
  dispose?(): void
}

export function createLeaderElection(name: string): LeaderElection {
  if (hasWebLocks()) return webLocksLeaderElection(name)
  if (typeof window !== 'undefined' && typeof BroadcastChannel !== 'undefined') return broadcastLeaderElection(name)
  return soleLeaderElection()
}

/** For a window that shares nothing with others: it leads until it lets go. */
export function soleLeaderElection(): LeaderElection {
  let leads = true
  return {
    requestLeadership: async () => leads,
    releaseLeadership: () => void (leads = false),
    isLeader: () => leads,
    onLeadershipChange: () => () => {},
  }
}

/** The window that holds the lock leads; when it closes, the browser hands the lock to the next in line. */
export function webLocksLeaderElection(name: string): LeaderElection & { dispose(): void } {
  const { isLeader, take, announce, onLeadershipChange, forget } = leadership()
  let wanted = false
  let disposed = false
  let asking: Promise<boolean> | undefined
  let queued: AbortController | undefined
  let letGo: (() => void) | undefined

  /** Keeps the lock until `letGo` is called. `lead` runs when the lock is ours, `miss` when it won't be. */
  const hold = (options: LockOptions, lead: () => void, miss?: () => void) => {
    const keep = (lock: Lock | null) => {
      if (!lock || disposed || !wanted) return miss?.()
      lead()
      return new Promise<void>(resolve => (letGo = resolve))
    }
    // A cancelled request rejects, and so does one of a page that is going away.
    navigator.locks.request(name, options, keep).catch(() => miss?.())
  }

  const ask = async () => {
    const free = await new Promise<boolean>(resolve => {
      const lead = () => {
        take()
        resolve(true)
      }
      hold({ ifAvailable: true }, lead, () => resolve(false))
    })
    asking = undefined
    if (!free && wanted && !disposed && !queued) {
      queued = new AbortController()
      hold({ signal: queued.signal }, () => announce(true))
    }
    return free && isLeader()
  }

  const releaseLeadership = () => {
    wanted = false
    queued?.abort()
    queued = undefined
    announce(false)
    letGo?.()
    letGo = undefined
  }

  return {
    isLeader,
    onLeadershipChange,
    releaseLeadership,
    async requestLeadership() {
      if (disposed) return false
      if (isLeader()) return true
      if (!hasWebLocks()) {
        announce(true)
        return true
      }
      wanted = true
      return (asking ??= ask())
    },
    dispose() {
      disposed = true
      releaseLeadership()
      forget()
    },
  }
}

/** Lets many executors follow one election without ending it for the others. */
export function sharedLeaderElection(election: LeaderElection): LeaderElection {
  return {
    requestLeadership: () => election.requestLeadership(),
    releaseLeadership: () => {},
    isLeader: () => election.isLeader(),
    onLeadershipChange: listener => election.onLeadershipChange(listener),
  }
}

// Pages whose address isn't secure have no Web Locks.
const hasWebLocks = () => typeof navigator !== 'undefined' && 'locks' in navigator
