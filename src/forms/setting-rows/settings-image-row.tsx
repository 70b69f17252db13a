import * as stylex from '@stylexjs/stylex'
import { QuietButton } from '#design/button/button.tsx'
import {
  MwSettingRowControl,
  MwSettingRowDescription,
  MwSettingRowLabel,
  MwSettingRowMedia,
  SettingRow,
} from '#design/fields/setting-row.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { MwStack } from '#design/layout/stacks.tsx'
import { colorTokens, cornerTokens } from '#design/tokens/tokens.stylex.ts'
import { uploadAddress } from '#src/backend/uploads/upload-address.ts'
import { IMAGE_ACCEPT } from '#src/backend/uploads/upload-rules.ts'
import { FileButton } from '../file-button.tsx'
import { useImagePreview } from './image-preview.ts'

type SettingsImageRowProps = {
  /** Links and the settings' search land on the row by it. */
  readonly label: string
  readonly hint?: string
  /** The stored picture. */
  readonly url?: string
  /** Shows it large, as for a banner. */
  readonly wide?: boolean
  /** Gives false, at once or later, when the picture couldn't be saved. */
  readonly onPick: (file: File) => unknown
  readonly onRemove: () => unknown
}

export function SettingsImageRow({ label, hint, url, wide = false, onPick, onRemove }: SettingsImageRowProps) {
  const saved = url ? uploadAddress(url) : undefined
  const { shown, pick, clear, fail } = useImagePreview(saved)
  const action = saved ? 'Change' : 'Upload'
  const remove = () => {
    clear()
    onRemove()
  }
  return (
    <MwStack gap={3}>
      <SettingRow data-setting={label}>
        <MwSettingRowMedia>
          {shown && !wide ? (
            <img src={shown} alt="" onError={fail} {...stylex.props(styles.picture)} />
          ) : (
            <MwIcon name="image" />
          )}
        </MwSettingRowMedia>
        <MwSettingRowLabel onClick={event => event.preventDefault()}>{label}</MwSettingRowLabel>
        {hint && <MwSettingRowDescription>{hint}</MwSettingRowDescription>}
        <MwSettingRowControl short>
          {saved && (
            <QuietButton aria-label={`Remove ${label}`} data-agent-confirm={`Removes ${label}`} onClick={remove}>
              Remove
            </QuietButton>
          )}
          <FileButton
            variant="outline"
            size="small"
            accept={IMAGE_ACCEPT}
            aria-label={`${action} ${label}`}
            onFiles={([file]) => file && void pick(file, onPick)}
          >
            {action}
          </FileButton>
        </MwSettingRowControl>
      </SettingRow>
      {wide && (
        <div {...stylex.props(styles.wide)}>
          {shown && <img src={shown} alt="" onError={fail} {...stylex.props(styles.picture)} />}
        </div>
      )}
    </MwStack>
  )
}

const styles = stylex.create({
  picture: { borderRadius: 'inherit', display: 'block', height: '100%', objectFit: 'cover', width: '100%' },
  wide: {
    aspectRatio: '4 / 1',
    backgroundColor: colorTokens.backgroundNeutralTint,
    borderRadius: cornerTokens.cornerMedium,
    overflow: 'clip',
  },
})
