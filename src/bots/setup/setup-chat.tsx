import * as stylex from '@stylexjs/stylex'
import { IconButton } from '#design/button/icon-button.tsx'
import { MwPanelHeaderActions, MwPanelHeaderTitle, PanelHeader } from '#design/frame/panel-header.tsx'
import { FailureCallout } from '#design/notices/failure-callout.tsx'
import { dimensionTokens, spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { failureMessage, toastFailure } from '#src/backend/failure-message.ts'
import { SessionAuthorContext } from '#src/conversation/session-pane/session-contexts.ts'
import { SessionList } from '#src/conversation/session-pane/session-pane.tsx'
import { sessionRowNodes } from '#src/conversation/session-pane/session-row-nodes.tsx'
import { sessionRows } from '#src/conversation/session-pane/session-rows.tsx'
import { SessionScroller } from '#src/conversation/session-pane/session-scroller.tsx'
import { useStickToBottom } from '#src/conversation/session-pane/use-stick-to-bottom.ts'
import type { SessionItem } from '#src/conversation/session/session-items.ts'
import { ConversationIntro } from '#src/conversation/system-rows/conversation-notes.tsx'
import { arriveAt, writesBelow } from '#src/host/arrival.ts'
import type { TextPlace } from '#src/host/drafts/drafts.ts'
import { useText } from '#src/host/drafts/use-text.ts'
import { AppNavigateContext } from '#src/conversation/text/app-navigate-context.ts'
import { useBusy } from '#src/forms/use-busy.ts'
import { useMountEffect } from '#src/lib/use-effects.ts'
import { BotIdeas } from './bot-ideas.tsx'
import { SetupComposer } from './setup-composer.tsx'

type SetupChatProps = {
  /** Where what was typed stays until it is sent. */
  readonly textPlace: TextPlace
  readonly title: string
  /** A bot is changed, not made. */
  readonly isChange: boolean
  /** Where a new bot goes. */
  readonly place: string
  readonly items: readonly SessionItem[]
  readonly isBusy: boolean
  readonly onSay: (text: string) => Promise<void>
  readonly onStop: () => void
  readonly onClose: () => void
  /** Goes to a place that is named in the chat. */
  readonly onFollow: (path: string) => void
}

const setupAuthor = { name: 'Setup', bot: true }

/** The conversation in which a bot is made. */
export function SetupChat(props: SetupChatProps) {
  const { textPlace, title, isChange, place, items, isBusy, onSay, onStop, onClose, onFollow } = props
  const { text, write, take } = useText(textPlace)
  useMountEffect(() => arriveAt(textPlace))
  const rows = sessionRowNodes(items, sessionRows)
  const { ref, toEnd } = useStickToBottom()

  const say = async () => {
    if (!text.trim()) return
    toEnd()
    const taken = take()
    try {
      await onSay(taken.text.trim())
      taken.told()
    } catch (error) {
      taken.refused()
      defaultToaster.error(failureMessage(error))
    }
  }
  // The first message takes a moment: a second press on an idea would send another one.
  const [isPicked, pick] = useBusy((idea: string) => toastFailure(onSay(idea)))
  return (
    <div data-slot="bot-setup-chat" {...writesBelow(textPlace)} {...stylex.props(styles.chat)}>
      <PanelHeader {...stylex.props(styles.header)}>
        <MwPanelHeaderTitle>{title}</MwPanelHeaderTitle>
        <MwPanelHeaderActions>
          <IconButton icon="close" aria-label="Close" title="Close" onClick={onClose} />
        </MwPanelHeaderActions>
      </PanelHeader>
      <SessionScroller ref={ref}>
        <div {...stylex.props(styles.intro)}>
          <ConversationIntro
            description={
              isChange
                ? "Say what to change. It's saved straight away."
                : `Say what the bot should do, in a line or two. It gets a name, tone and face, and joins ${place}. You can change any of it later.`
            }
          >
            {!isChange && <BotIdeas show={items.length === 0 && !isPicked} onPick={idea => void pick(idea)} />}
          </ConversationIntro>
        </div>
        <AppNavigateContext value={onFollow}>
          <SessionAuthorContext value={setupAuthor}>
            <SessionList>{rows.map(({ node }) => node)}</SessionList>
          </SessionAuthorContext>
        </AppNavigateContext>
        {items.some(item => item.kind === 'message' && item.status === 'failed') && (
          <FailureCallout title="Couldn’t send that">Try sending again.</FailureCallout>
        )}
      </SessionScroller>
      <div {...stylex.props(styles.foot)}>
        <SetupComposer
          place={textPlace}
          text={text}
          onText={write}
          placeholder={isChange ? 'Say what to change' : 'Say what the bot should do'}
          busy={isBusy}
          onSend={() => void say()}
          onStop={onStop}
        />
      </div>
    </div>
  )
}

const INTRO_OUTWARDS = `calc(${spaceTokens.size4} * -1)`

const styles = stylex.create({
  header: { flexShrink: 0, minHeight: dimensionTokens.heightPaneHeader, paddingInline: spaceTokens.size4 },
  chat: { display: 'flex', flexDirection: 'column', height: 'min(36rem, 100dvh - 4rem)', minHeight: 0 },
  // It brings the same padding as the list around it.
  intro: { marginBlockStart: INTRO_OUTWARDS, marginInline: INTRO_OUTWARDS },
  foot: { paddingBlockEnd: spaceTokens.size4, paddingInline: spaceTokens.size4 },
})
