import { useState } from 'react'
import type { AvatarMember } from '../avatars/avatar-member.ts'

/** Somebody who can be picked. */
export type PickerEntry = { readonly id: string; readonly member: AvatarMember }

/** What is picked, up to a number. Once it is reached, only what is picked can be pressed. */
export function useCappedPicks(max: number) {
  const [picked, setPicked] = useState<readonly string[]>([])
  return {
    picked,
    pick: (next: readonly string[]) => setPicked(next.slice(0, max)),
    isOff: (id: string) => picked.length >= max && !picked.includes(id),
  }
}
