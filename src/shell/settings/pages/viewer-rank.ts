import { memberRank } from '#src/places/servers/member-rank.ts'
import type { ServerPageProps } from '../settings-page-props.ts'

/** 0 for somebody who isn't among the members. */
export function viewerRank({ me }: ServerPageProps['workspace'], { members }: ServerPageProps['server']): number {
  const mine = members.find(({ id }) => id === me.id)
  return mine ? memberRank(mine) : 0
}
