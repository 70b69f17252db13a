import * as stylex from '@stylexjs/stylex'
import { useEffect, useState } from 'react'
import { MwButtonSpinner } from '#design/button/button-spinner.tsx'
import { QuietButton } from '#design/button/button.tsx'
import { OptionSelect } from '#design/choices/option-select.tsx'
import {
  MwSettingRowControl,
  MwSettingRowDescription,
  MwSettingRowLabel,
  SettingRow,
} from '#design/fields/setting-row.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { motionTokens } from '#design/tokens/tokens.stylex.ts'
import { Text } from '#design/type/text.tsx'
import { IMAGE_ACCEPT } from '#src/backend/uploads/upload-rules.ts'
import { FileButton } from '#src/forms/file-button.tsx'
import { FormError } from '#src/forms/form-notes.tsx'
import { SettingsGroup } from '#src/forms/setting-rows/settings-group.tsx'
import { SettingsTextField } from '#src/forms/setting-rows/settings-rows.tsx'
import { formatClockTime } from '#src/lib/time/format-time.ts'
import type { AvatarMember } from '#src/people/avatars/avatar-member.ts'
import { MemberAvatar } from '#src/people/avatars/member-avatar.tsx'
import { MINE, textIn } from '#src/host/drafts/drafts.ts'
import { PhotoCropDialog } from './photo-crop-dialog.tsx'

const MINUTE_MS = 60_000
const HOUR_MS = 60 * MINUTE_MS

/** When a custom status goes away by itself; null: never. */
export const clearAfterOptions = [
  { id: 'never', label: "Don't clear", ms: null },
  { id: '30m', label: '30 minutes', ms: 30 * MINUTE_MS },
  { id: '1h', label: '1 hour', ms: HOUR_MS },
  { id: '4h', label: '4 hours', ms: 4 * HOUR_MS },
  { id: '24h', label: '24 hours', ms: 24 * HOUR_MS },
] as const
type ClearAfter = (typeof clearAfterOptions)[number]

export type ProfileChange = {
  readonly display?: string
  readonly custom?: string
  /** From now on, in milliseconds. */
  readonly clearAfter?: number | null
}

type ProfileSettingsProps = {
  readonly member: AvatarMember
  readonly username: string
  readonly display?: string
  readonly custom?: string
  /** In milliseconds. */
  readonly customUntil?: number
  readonly uploading: boolean
  readonly saved: boolean
  readonly error: string
  /** Gives false when that failed. */
  readonly onSave: (change: ProfileChange) => Promise<boolean>
  readonly onAvatar: (file: File) => void
  readonly onRemoveAvatar: () => void
}

/** How others see the person. */
export function ProfileSettings(props: ProfileSettingsProps) {
  const { username, display = '', custom = '', customUntil, saved, error, onSave } = props
  const [clearAfter, setClearAfter] = useState<ClearAfter>(clearAfterOptions[0])
  const choose = (id: unknown) => {
    const chosen = clearAfterOptions.find(option => option.id === id)
    if (!chosen) return
    setClearAfter(chosen)
    void onSave({ clearAfter: chosen.ms })
  }
  return (
    <MwStack gap={2}>
      <SettingsGroup>
        <PhotoRow {...props} />
        <SettingsTextField
          id="profile-display"
          label="Display name"
          hint={`Shown instead of your username, @${username}.`}
          placeholder={username}
          max={32}
          value={display}
          place={textIn(MINE, 'profile-display')}
          onSave={text => onSave({ display: text })}
        />
        <SettingsTextField
          id="profile-custom"
          label="Custom status"
          hint="Under your name in the member list and on your profile. Add an emoji by typing or pasting one."
          placeholder="What are you up to?"
          max={128}
          value={custom}
          place={textIn(MINE, 'profile-custom')}
          onSave={text => onSave({ custom: text, clearAfter: clearAfter.ms })}
        />
        {custom && (
          <SettingRow data-setting="profile-clear-after" data-follow-ignore="">
            <MwSettingRowLabel>Clear after</MwSettingRowLabel>
            {customUntil !== undefined && (
              <MwSettingRowDescription>Clears at {formatClockTime(customUntil)}.</MwSettingRowDescription>
            )}
            <MwSettingRowControl short>
              <OptionSelect
                label="Clear after"
                options={clearAfterOptions.map(({ id, label }) => ({ value: id, label }))}
                value={clearAfter.id}
                onChoose={choose}
              />
            </MwSettingRowControl>
          </SettingRow>
        )}
      </SettingsGroup>
      {error ? <FormError>{error}</FormError> : <SavedMark shown={saved} />}
    </MwStack>
  )
}

/** A picture on its way to being cropped. */
type PickedPhoto = { readonly src: string; readonly name: string }

function PhotoRow({ member, uploading, onAvatar, onRemoveAvatar }: ProfileSettingsProps) {
  const [picked, setPicked] = useState<PickedPhoto>()
  const src = picked?.src
  useEffect(() => {
    if (src === undefined) return undefined
    return () => URL.revokeObjectURL(src)
  }, [src])

  const pick = (file: File) => {
    // Cropping would stop it moving.
    if (file.type === 'image/gif') onAvatar(file)
    else setPicked({ src: URL.createObjectURL(file), name: file.name.replace(/\.[^.]*$/, '') })
  }
  const crop = (file: File) => {
    setPicked(undefined)
    onAvatar(file)
  }
  const action = member.image ? 'Change' : 'Upload photo'
  return (
    <SettingRow data-setting="profile-photo" data-follow-ignore="">
      <MwSettingRowLabel onClick={event => event.preventDefault()}>Profile photo</MwSettingRowLabel>
      <MwSettingRowDescription>An image up to 8 MB.</MwSettingRowDescription>
      <MwSettingRowControl kind="action" short>
        <MemberAvatar member={member} size="medium" />
        {member.image && (
          <QuietButton disabled={uploading} data-agent-confirm="Removes your profile picture" onClick={onRemoveAvatar}>
            Remove
          </QuietButton>
        )}
        <FileButton
          variant="outline"
          size="small"
          accept={IMAGE_ACCEPT}
          disabled={uploading}
          aria-busy={uploading}
          onFiles={([file]) => file && pick(file)}
        >
          <MwButtonSpinner />
          {uploading ? 'Uploading…' : action}
        </FileButton>
        {picked && (
          <PhotoCropDialog src={picked.src} name={picked.name} onCrop={crop} onClose={() => setPicked(undefined)} />
        )}
      </MwSettingRowControl>
    </SettingRow>
  )
}

const SavedMark = ({ shown }: { readonly shown: boolean }) => (
  <MwRow gap={1} role="status" {...stylex.props(styles.saved, shown && styles.shown)}>
    {shown && (
      <>
        <MwIcon name="check" size="small" />
        <Text variant="metadata">Saved</Text>
      </>
    )}
  </MwRow>
)

const styles = stylex.create({
  saved: {
    // It comes and goes in the space below the rows.
    height: 0,
    overflow: 'visible',
    opacity: 0,
    transitionDuration: motionTokens.durationStandard,
    transitionProperty: 'opacity',
  },
  shown: { opacity: 1 },
})
