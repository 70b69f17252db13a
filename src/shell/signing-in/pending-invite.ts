let pendingCode: string | undefined

/** The invite from whose page somebody signs in: they join without pressing again. */
export function setPendingInvite(code: string | undefined): void {
  pendingCode = code
}

export const isInvitePending = (code: string): boolean => pendingCode === code

/** Whether this is the invite that waits. Nothing waits afterwards. */
export function consumePendingInvite(code: string): boolean {
  const isPending = isInvitePending(code)
  pendingCode = undefined
  return isPending
}
