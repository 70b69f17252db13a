import * as stylex from '@stylexjs/stylex'
import { SmallButton } from '#design/button/button.tsx'
import { IconButton } from '#design/button/icon-button.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { OpenDialog } from '#design/overlays/dialog.tsx'
import { dimensionTokens, spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { Meta } from '#design/type/text.tsx'
import { ChannelPane } from '#src/channels/pane/channel-pane.tsx'
import { ChannelRoom } from '#src/channels/room/channel-room.tsx'
import { ConversationIntro } from '#src/conversation/system-rows/conversation-notes.tsx'
import { AppNavigateContext } from '#src/conversation/text/app-navigate-context.ts'
import { formatShortDate } from '#src/lib/time/format-time.ts'
import type { DialogProps } from './dialog-props.ts'

const TITLE = 'Set up a bot'

/** The chat in which somebody set up a bot, to be read. */
export function SavedSetup({ request: { dmId, name, at }, workspace, onClose }: DialogProps<'savedSetup'>) {
  const { me, ownBots, pendingSends, navigate, openSetup } = workspace
  const bot = ownBots.find(own => own.name === name)
  const follow = (path: string) => {
    onClose()
    navigate(path)
  }
  return (
    <OpenDialog
      onClose={onClose}
      flush
      showCloseButton={false}
      aria-label={TITLE}
      aria-description={`How ${name} was set up. This request is closed.`}
    >
      <div {...stylex.props(styles.chat)}>
        <AppNavigateContext value={follow}>
          <ChannelRoom room={`dm:${dmId}`} channelId={dmId} pendingSends={pendingSends}>
            {room => (
              <ChannelPane
                setup
                dm
                me={me}
                room={room}
                channel={{ _id: dmId, name: TITLE }}
                heading={TITLE}
                titleIcon={null}
                composerLabel="Say what the bot should do"
                intro={<ConversationIntro description={`How ${name} was set up.`} />}
                trailing={<IconButton icon="close" aria-label="Close" onClick={onClose} />}
                closed={
                  <div {...stylex.props(styles.closed)}>
                    <Meta as="p" {...stylex.props(styles.note)}>
                      <MwIcon name="lock" size="small" />
                      Saved {formatShortDate(at)}. This request is closed.
                    </Meta>
                    {bot && <SmallButton onClick={() => openSetup(bot.channel_id, bot)}>Change {name}</SmallButton>}
                  </div>
                }
              />
            )}
          </ChannelRoom>
        </AppNavigateContext>
      </div>
    </OpenDialog>
  )
}

const styles = stylex.create({
  chat: { display: 'flex', flexDirection: 'column', height: 'min(36rem, 100dvh - 4rem)', minHeight: 0 },
  closed: {
    alignItems: 'center',
    display: 'flex',
    flexWrap: 'wrap',
    gap: spaceTokens.size2,
    justifyContent: 'space-between',
    minHeight: dimensionTokens.heightMedium,
  },
  note: { alignItems: 'center', display: 'flex', gap: spaceTokens.size1_5 },
})
