import type { MemberRow } from './people-rows.ts'

/** One of the person's bots that isn't in the place yet. */
export type YourBot = { readonly id: string; readonly name: string; readonly job?: string }

/** Who is in a place, and how more come in. Without a way nothing offers it. */
export type PeopleProps = {
  readonly members: readonly MemberRow[]
  /** Nobody knows yet which bots are there. */
  readonly areBotsLoading?: boolean
  readonly onMember?: (member: MemberRow) => void
  readonly onSetupBot?: () => void
  readonly onAddPeople?: () => void
  readonly yourBots?: readonly YourBot[]
  readonly onAddBot?: (botId: string) => void
}
