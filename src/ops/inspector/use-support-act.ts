import { useState } from 'react'
import type { SupportActionInput } from '../console/use-ops-console-data.ts'

/** Does something to one record. The usual reason goes along where the operator wrote none. */
export type SupportAct = (
  action: SupportActionInput['action'],
  usualReason: string,
  more?: Pick<SupportActionInput, 'amountUsd' | 'nextOwnerId'>,
) => Promise<void>

export function useSupportAct(targetId: string, onSupportAction: (input: SupportActionInput) => Promise<void>) {
  const [reason, setReason] = useState('')
  const act: SupportAct = (action, usualReason, more) =>
    onSupportAction({ action, targetId, reason: reason.trim() || usualReason, ...more })
  return { act, reason, setReason }
}
