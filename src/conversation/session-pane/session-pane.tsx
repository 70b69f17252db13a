import * as stylex from '@stylexjs/stylex'
import { type ComponentType, type ReactNode, use } from 'react'
import { MwMessageList } from '#design/message/message.tsx'
import { spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { MutedText } from '#design/type/text.tsx'
import { writesTo } from '#src/host/arrival.ts'
import { useTellSession } from '../news/use-tell-session.ts'
import { ClosedComposer } from '../composer/closed-composer.tsx'
import { useTimeoutNote } from '../composer/timeout.ts'
import { BotSilenceContext } from '../text/bot-silence-context.ts'
import type { SessionPort } from '../session/session-port.ts'
import { useSession } from '../session/use-session.ts'
import { noAttachments, type SessionAttach } from './session-attachments.ts'
import { SessionComposer, type SessionComposerProps } from './session-composer.tsx'
import { SessionRowActionsContext } from './session-contexts.ts'
import { type SessionRowNode, sessionRowNodes } from './session-row-nodes.tsx'
import type { SessionRowRenderers } from './session-rows.tsx'
import { threadComposerWords } from './session-texts.ts'
import { useFailedMessages } from './use-session-text.ts'
import { SessionScroller } from './session-scroller.tsx'
import { useStickToBottom } from './use-stick-to-bottom.ts'

type ThreadIds = { readonly projectId: string; readonly threadId: string }

/** How a pane shows a session and lets people write into it. */
export type SessionChat = {
  readonly session: SessionPort
  readonly viewerId: string
  readonly rows: SessionRowRenderers
  readonly Attach?: SessionAttach
  /** Stands at the start of the composer. */
  readonly Plus?: ComponentType<ThreadIds & { readonly onAddFiles: () => void }>
}

/** Draws the session's rows with what else happened in the thread. */
type Records = ComponentType<
  ThreadIds & {
    readonly empty: ReactNode
    readonly chat: readonly SessionRowNode[]
    readonly Chat: typeof SessionList
  }
>

type SessionPaneProps = ThreadIds &
  Pick<SessionComposerProps, 'onSide' | 'onFork' | 'onStop'> & {
    readonly canWrite: boolean
    /** Shows while nothing has happened. */
    readonly empty?: ReactNode
    readonly Records?: Records
    readonly chat?: SessionChat
    /** Stands above the rows. */
    readonly brief?: ReactNode
    /** Stands below them. */
    readonly side?: ReactNode
  }

/** The chat of a thread. */
export function SessionPane(props: SessionPaneProps) {
  const { projectId, threadId, canWrite, empty, Records, chat, brief, side, onSide, onFork, onStop } = props
  const session = useSession(chat?.session, chat?.viewerId ?? '')
  const { items, send } = session
  useTellSession(session, chat?.viewerId ?? '')
  const rowActions = useFailedMessages(session)
  const rows = chat ? sessionRowNodes(items, chat.rows) : []
  const { ref, toEnd } = useStickToBottom()
  const nothingYet = items.length === 0 && empty
  const { Attach = NoAttach, Plus } = chat ?? {}
  const timeoutNote = useTimeoutNote()
  const silence = use(BotSilenceContext)
  return (
    <Attach place={threadId}>
      {attach => (
        <div {...stylex.props(styles.pane)}>
          <SessionScroller ref={ref}>
            {brief}
            <SessionRowActionsContext value={rowActions}>
              {Records ? (
                <Records projectId={projectId} threadId={threadId} empty={nothingYet} chat={rows} Chat={SessionList} />
              ) : (
                <>
                  <SessionList>{rows.map(({ node }) => node)}</SessionList>
                  {nothingYet}
                </>
              )}
            </SessionRowActionsContext>
            {side}
          </SessionScroller>
          <div
            {...writesTo(chat && threadId)}
            {...stylex.props((canWrite || Boolean(timeoutNote ?? silence)) && styles.composer)}
          >
            {!canWrite && !timeoutNote && silence && <MutedText>{silence}</MutedText>}
            {chat && timeoutNote && <ClosedComposer label={threadComposerWords.boxLabel} note={timeoutNote} />}
            {chat && canWrite && !timeoutNote && (
              <SessionComposer
                place={threadId}
                items={items}
                onSend={(...said) => {
                  toEnd()
                  return send(...said)
                }}
                onSide={onSide}
                onFork={onFork}
                onStop={onStop}
                leading={Plus && (open => <Plus projectId={projectId} threadId={threadId} onAddFiles={open} />)}
                attach={attach}
                canAttach={chat.Attach !== undefined}
              />
            )}
          </div>
        </div>
      )}
    </Attach>
  )
}

/** Holds the rows of a session, which keep their own distance from the sides. */
export const SessionList = ({ children }: { readonly children: ReactNode }) => (
  <MwMessageList {...stylex.props(styles.list)}>{children}</MwMessageList>
)

const NoAttach: SessionAttach = ({ children }) => children(noAttachments)

const styles = stylex.create({
  pane: { display: 'flex', flexDirection: 'column', flexGrow: 1, minHeight: 0, minWidth: 0 },
  list: { marginInline: `calc(${spaceTokens.size4} * -1)` },
  composer: { paddingBlockEnd: spaceTokens.size3, paddingInline: spaceTokens.size4 },
})
