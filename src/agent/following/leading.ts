import type { Stop } from '#src/lib/listeners.ts'
import { isApplyingFollow } from './applying.ts'
import { type FollowLeader, openFollowLeader } from './follow-leader.ts'
import { followers } from './follow-stores.ts'

let ownLeader: FollowLeader | undefined
const botLeaders = new Map<string, FollowLeader>()

const tellAll = (tell: (leader: FollowLeader) => void) => {
  if (!isApplyingFollow()) [ownLeader, ...botLeaders.values()].forEach(leader => leader && tell(leader))
}

/** Lets others follow this person. */
export function followMe(personId: string): Stop {
  ownLeader?.close()
  const leader = openFollowLeader({ target: `user:${personId}`, onFollowers: followers.set })
  ownLeader = leader
  return () => {
    leader.close()
    if (ownLeader === leader) ownLeader = undefined
  }
}

/** Lets others follow what a bot shows on this page. */
export function leadAsBot(botId: string, botName: string, step?: string): void {
  const leader = botLeaders.get(botId)
  if (leader) return leader.setStep(step)
  botLeaders.set(botId, openFollowLeader({ target: `bot:${botId}`, botName, step }))
}

export function stopLeadingAsBot(botId: string): void {
  botLeaders.get(botId)?.close()
  botLeaders.delete(botId)
}

export const sendFollowSnapshot = (): void => tellAll(leader => leader.sendSnapshot())
export const sendFollowLayout = (): void => tellAll(leader => leader.sendLayout())

/** Without an id, nobody follows this person any more. */
export const kickFollower = (followerId?: string): void => ownLeader?.kick(followerId)
