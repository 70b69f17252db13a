import type { Stop } from '#live/live-transport.ts'

/** Among all windows of the application, one per name leads. */
export interface LeaderElection {
  requestLeadership(): Promise<boolean>
  releaseLeadership(): void
  isLeader(): boolean
  onLeadershipChange(listener: (leads: boolean) => void): Stop
  dispose?(): void
}
