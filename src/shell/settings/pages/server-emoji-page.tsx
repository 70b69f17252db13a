import { LoadFailed } from '#design/states/load-failed.tsx'
import { serverRecords } from '#modules/server/records.ts'
import { useNativeView } from '#src/backend/modules/native-view.ts'
import { toServerEmoji } from '#src/places/directory/server-emoji.ts'
import { ServerEmojiSetting } from '#src/settings/emoji/server-emoji-setting.tsx'
import { useEmojiCommands } from '#src/settings/emoji/use-emoji-commands.ts'
import type { ServerPageProps } from '../settings-page-props.ts'

export function ServerEmojiPage({ workspace: { setDialog }, server: { _id: serverId } }: ServerPageProps) {
  const { data, error, refresh } = useNativeView(serverRecords, 'listEmoji', { id: serverId })
  const { add, rename } = useEmojiCommands(serverId)
  if (!data) return error && <LoadFailed what="the emoji" onRetry={() => void refresh()} />
  return (
    <ServerEmojiSetting
      emoji={data.map(toServerEmoji)}
      onAdd={file => void add(file)}
      onRename={rename}
      onRemove={(id, name) => setDialog({ kind: 'removeEmoji', serverId, emoji: { id, name } })}
    />
  )
}
