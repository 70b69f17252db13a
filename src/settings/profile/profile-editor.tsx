import { useState } from 'react'
import type { CommandInput } from '#core/command-types.ts'
import type { account } from '#modules/account/contract.ts'
import { accountRecords } from '#modules/account/records.ts'
import { currentProfileId, failureMessage, useUntil } from '#src/backend/backend.ts'
import { settleCommand } from '#src/backend/modules/settle-command.ts'
import { uploadFile } from '#src/backend/uploads/upload-file.ts'
import { toChatNativePerson } from '#src/people/looks/chat-person.ts'
import { memberLook } from '#src/people/looks/member-look.ts'
import { useRecords, useRecordsView } from '#src/records/records-binding.tsx'
import { type ProfileChange, ProfileSettings } from './profile-settings.tsx'

const SAVED_MS = 2_000

type ProfilePatch = Omit<CommandInput<typeof account, 'setProfile'>, 'id'>

/** The signed-in person's profile. It saves what changes at once. */
export function ProfileEditor() {
  const id = currentProfileId()
  const { data: profile } = useRecordsView(accountRecords, 'get', id === undefined ? undefined : { id })
  const { commands } = useRecords(accountRecords)
  const [isUploading, setUploading] = useState(false)
  const [error, setError] = useState('')
  const [savedAt, setSavedAt] = useState(0)
  const isSaved = useUntil(savedAt + SAVED_MS)
  if (id === undefined || !profile) return null

  async function attempt(work: () => Promise<unknown>) {
    setError('')
    try {
      await work()
      setSavedAt(Date.now())
      return true
    } catch (failure) {
      setError(failureMessage(failure, "Couldn't save your profile."))
      return false
    }
  }
  const save = (patch: ProfilePatch) => settleCommand(commands.setProfile({ id, ...patch }, { direct: true }))
  const upload = async (file: File) => {
    setUploading(true)
    await attempt(async () => {
      const stored = await uploadFile(file, () => {})
      await save({ avatar: stored.split('/')[0] })
    })
    setUploading(false)
  }

  const person = toChatNativePerson(profile)
  const look = memberLook(person)
  return (
    <ProfileSettings
      member={look}
      username={person.name}
      display={person.display}
      custom={look.custom}
      customUntil={person.customUntil}
      uploading={isUploading}
      saved={isSaved}
      error={error}
      onSave={change => attempt(() => save(patchOf(change)))}
      onAvatar={file => void upload(file)}
      onRemoveAvatar={() => void attempt(() => save({ avatar: null }))}
    />
  )
}

/** Empty texts are taken off. */
function patchOf({ display, custom, clearAfter }: ProfileChange): ProfilePatch {
  return {
    ...(display !== undefined && { displayName: display || null }),
    ...(custom !== undefined && { customStatus: custom || null }),
    ...(clearAfter !== undefined && {
      customUntil: clearAfter === null ? null : new Date(Date.now() + clearAfter).toISOString(),
    }),
  }
}
