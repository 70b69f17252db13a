import { memberLook } from '#src/people/looks/member-look.ts'
import { MwStack } from '#design/layout/stacks.tsx'
import { AccountSignInState } from './account-section.tsx'
import { DeleteAccountDialog } from './delete-account-dialog.tsx'
import { PhotoCropDialog } from './photo-crop-dialog.tsx'
import { PrivacySettings } from './privacy-settings.tsx'
import { ProfileSettings } from './profile-settings.tsx'

const nothing = () => {}
const PICTURE = `data:image/svg+xml,${encodeURIComponent(
  "<svg xmlns='http://www.w3.org/2000/svg' width='900' height='600'><path fill='teal' d='M0 0h900v600H0z'/><circle cx='450' cy='300' r='200' fill='gold'/></svg>",
)}`
const mara = memberLook({ id: 'mara', name: 'mara', display: 'Mara Lindqvist' })
const profile = { uploading: false, onSave: async () => true, onAvatar: nothing, onRemoveAvatar: nothing } as const
const deletion = {
  owned: [],
  confirm: '',
  password: '',
  code: '',
  sent: false,
  busy: false,
  error: '',
  onConfirmChange: nothing,
  onPasswordChange: nothing,
  onCodeChange: nothing,
  onSendCode: nothing,
  onSubmit: nothing,
  onClose: nothing,
}
const signIn = { busy: false, error: '', onSignOut: nothing }

export const examples = {
  profile: (
    <ProfileSettings
      {...profile}
      member={{ ...mara, image: PICTURE }}
      username="mara"
      display="Mara Lindqvist"
      custom="Out on the water"
      customUntil={Date.UTC(2026, 4, 1, 12)}
      saved
      error=""
    />
  ),
  'a new profile': <ProfileSettings {...profile} member={mara} username="mara" saved={false} error="Upload failed" />,
  account: (
    <MwStack gap={4}>
      <AccountSignInState {...signIn} name="mara" email="mara@example.com" guest={false} member={mara} />
      <AccountSignInState {...signIn} name="guest-1" guest />
      <AccountSignInState {...signIn} guest={false} />
    </MwStack>
  ),
  privacy: (
    <MwStack gap={8}>
      <PrivacySettings
        dmPublic
        onDmPublic={nothing}
        blocked={[{ id: 'sam', name: 'sam', display: 'Sam' }]}
        onUnblock={nothing}
      />
    </MwStack>
  ),
}

export const coveringExamples = {
  'framing a photo': <PhotoCropDialog src={PICTURE} onCrop={nothing} onClose={nothing} />,
  'deleting with a code': <DeleteAccountDialog {...deletion} proof="code" />,
  'an owner can’t yet': <DeleteAccountDialog {...deletion} proof="none" owned={['Tidepool', 'Harbour']} />,
}
