import { useMemo } from 'react'
import { accountRecords } from '#modules/account/records.ts'
import { currentProfileId } from '#src/backend/backend.ts'
import { type ChatNativeSelf, toChatNativeSelf } from '#src/people/looks/chat-person.ts'
import { useRecordsView } from '#src/records/records-binding.tsx'

/** The signed-in person, once their account is there. */
export function useMe(): ChatNativeSelf | undefined {
  const id = currentProfileId()
  const { data } = useRecordsView(accountRecords, 'get', id === undefined ? undefined : { id })
  return useMemo(() => data && toChatNativeSelf(data), [data])
}
