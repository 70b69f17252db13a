import { accountRecords } from '#modules/account/records.ts'
import { toastFailure } from '#src/backend/backend.ts'
import { settleCommand } from '#src/backend/modules/settle-command.ts'
import { memberLook } from '#src/people/looks/member-look.ts'
import { useRecords } from '#src/records/records-binding.tsx'
import { AccountSection } from '#src/settings/profile/account-section.tsx'
import { useBlockedPeople } from '#src/settings/profile/blocked-people.ts'
import { PrivacySettings } from '#src/settings/profile/privacy-settings.tsx'
import { ProfileEditor } from '#src/settings/profile/profile-editor.tsx'
import type { UserPageProps } from '../settings-page-props.ts'

export function ProfilePage({ workspace }: UserPageProps) {
  const { me, toggleBlock, setDialog } = workspace
  const { commands } = useRecords(accountRecords)
  const allow = async (dmPublic: boolean) =>
    (await toastFailure(settleCommand(commands.setProfile({ id: me.id, dmPublic }, { direct: true })))) !== undefined
  return (
    <>
      <ProfileEditor />
      <AccountSection
        me={memberLook(me)}
        onGuestSignOut={() => setDialog({ kind: 'guestSignIn' })}
        onVerify={email => setDialog({ kind: 'verify', email })}
      />
      <PrivacySettings
        dmPublic={me.dmPublic}
        onDmPublic={allow}
        blocked={useBlockedPeople(me.id)}
        onUnblock={toggleBlock}
      />
    </>
  )
}
