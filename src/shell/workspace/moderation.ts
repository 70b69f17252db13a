import { memberRank } from '#src/places/servers/member-rank.ts'

type Ranked = Parameters<typeof memberRank>[0]

/** People moderate those who stand lower. Anybody may moderate somebody who has left, or has no role. */
export const mayModerate = (me: Ranked | undefined, member: Ranked | undefined): boolean =>
  !member || memberRank(member) === 0 || (me !== undefined && memberRank(member) < memberRank(me))
