import { SettingsGroup } from '#src/forms/setting-rows/settings-group.tsx'
import { SettingsRow } from '#src/forms/setting-rows/settings-rows.tsx'
import { FileButton } from '#src/forms/file-button.tsx'
import { IMAGE_ACCEPT } from '#src/backend/uploads/upload-rules.ts'
import { EmojiRow, type EmojiRowProps } from './emoji-row.tsx'

type ServerEmojiSettingProps = Pick<EmojiRowProps, 'onRename' | 'onRemove'> & {
  readonly emoji: readonly EmojiRowProps['emoji'][]
  readonly onAdd: (file: File) => void
}

export const ServerEmojiSetting = ({ emoji, onAdd, onRename, onRemove }: ServerEmojiSettingProps) => (
  <SettingsGroup description="Everyone in the server can use these in messages and reactions, as :name:.">
    {emoji.map(one => (
      <EmojiRow key={one.id} emoji={one} onRename={onRename} onRemove={onRemove} />
    ))}
    <SettingsRow
      id="server-emoji"
      label={emoji.length > 0 ? 'Add another from an image.' : 'No custom emoji yet. Add one from an image.'}
    >
      <FileButton variant="outline" size="small" accept={IMAGE_ACCEPT} onFiles={([file]) => file && onAdd(file)}>
        Add emoji
      </FileButton>
    </SettingsRow>
  </SettingsGroup>
)
