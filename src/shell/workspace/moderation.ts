import { memberRank } from '#src/places/servers/member-rank.ts'

type Ranked = Parameters<typeof memberRank>[0]

/** Who stands higher may moderate who stands lower. Somebody who has left can always be, and so can who has no role. */
export const mayModerate = (me: Ranked | undefined, member: Ranked | undefined): boolean =>
  !member || memberRank(member) === 0 || (me !== undefined && memberRank(member) < memberRank(me))
