import type { CommandInput } from '#core/command-types.ts'
import type { member } from '#modules/member/contract.ts'
import type { Role } from '#modules/member/data.ts'
import { memberRecords } from '#modules/member/records.ts'
import { toastFailure } from '#src/backend/backend.ts'
import { settleCommand } from '#src/backend/modules/settle-command.ts'
import { useRecords } from '#src/records/records-binding.tsx'

/** Hours; null until somebody resumes, 0 resumes. */
export type PauseHours = CommandInput<typeof member, 'pauseJoins'>['hours']

/** What is done at once to the members and invites of a server. A failure is shown as a notice. */
export function useMemberCommands(serverId: string) {
  const { setRole, timeout, lift, pauseJoins, revokeInvite } = useRecords(memberRecords).commands
  const direct = { direct: true } as const
  return {
    setRole: (memberId: string, role: Role, on: boolean) =>
      toastFailure(settleCommand(setRole({ serverId, memberId, role, on }, direct))),
    /** 0 minutes lift it. */
    timeout: (memberId: string, minutes: number) =>
      toastFailure(settleCommand(timeout({ serverId, memberId, minutes }, direct))),
    unban: (memberId: string) => toastFailure(settleCommand(lift({ serverId, memberId }, direct))),
    pauseJoins: (hours: PauseHours) => toastFailure(settleCommand(pauseJoins({ serverId, hours }, direct))),
    /** Without a code, all of them. */
    revokeInvite: (code?: string) =>
      toastFailure(settleCommand(revokeInvite({ serverId, ...(code && { code }) }, direct))),
  }
}
