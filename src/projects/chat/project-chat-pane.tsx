import * as stylex from '@stylexjs/stylex'
import { type ReactNode, use, useMemo } from 'react'
import { randomId } from '#core/random-id.ts'
import { MwPanelHeaderActions, PanelHeader } from '#design/frame/panel-header.tsx'
import { MwShellHeader } from '#design/frame/shell-header.tsx'
import { FailureCallout } from '#design/notices/failure-callout.tsx'
import { spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { MutedText } from '#design/type/text.tsx'
import type { Output } from '#modules/output/data.ts'
import { useTellNews } from '#src/conversation/news/tell-news.ts'
import { useAskNews } from '#src/conversation/news/use-ask-news.ts'
import { useTellSession } from '#src/conversation/news/use-tell-session.ts'
import { ClosedComposer } from '#src/conversation/composer/closed-composer.tsx'
import { useTimeoutNote } from '#src/conversation/composer/timeout.ts'
import { composerTexts } from '#src/conversation/composer/composer-texts.ts'
import {
  composerReadiness,
  sendWithFiles,
  type SessionAttachments,
} from '#src/conversation/session-pane/session-attachments.ts'
import { SessionRowActionsContext } from '#src/conversation/session-pane/session-contexts.ts'
import { sessionRowNodes } from '#src/conversation/session-pane/session-row-nodes.tsx'
import { sessionRows } from '#src/conversation/session-pane/session-rows.tsx'
import { useFailedMessages, useSessionText } from '#src/conversation/session-pane/use-session-text.ts'
import { SessionScroller } from '#src/conversation/session-pane/session-scroller.tsx'
import { useStickToBottom } from '#src/conversation/session-pane/use-stick-to-bottom.ts'
import { afterLastWords } from '#src/conversation/session/send-as-own.ts'
import { coordinatorSessionPort } from '#src/conversation/session/session-ports.ts'
import { isSessionBusy } from '#src/conversation/session/session-state.ts'
import { useSession } from '#src/conversation/session/use-session.ts'
import { BotSilenceContext } from '#src/conversation/text/bot-silence-context.ts'
import { SOME_THREAD } from '#src/conversation/timeline-rows/thread-titles.ts'
import { ProjectPlaceContext } from '#src/conversation/timeline/project-place.ts'
import type { TimelineEntry } from '#src/conversation/timeline/timeline-record.ts'
import { writesTo } from '#src/host/arrival.ts'
import { useToday } from '#src/lib/time/clock.ts'
import { useSteady } from '#src/lib/use-steady.ts'
import { useOpenOutput } from '../library/use-open-output.ts'
import { interleaveChatAndRecords } from './chat-runs.ts'
import { gifMessage } from './gif-message.ts'
import { ProjectChatBody } from './project-chat-body.tsx'
import { ProjectComposer } from './project-composer.tsx'
import { ProjectFileDrop } from './project-file-drop.tsx'
import { projectRecordRows } from './project-record-rows.tsx'
import { useReadOnView } from './use-read-on-view.ts'
import { useScrollToMessage } from './use-scroll-to-message.ts'

type ProjectChatPaneProps = {
  readonly projectId: string
  readonly viewerId: string
  /** Unknown at first. */
  readonly canWrite: boolean | undefined
  /** At the two ends of the header. */
  readonly leading?: ReactNode
  readonly trailing?: ReactNode
  readonly aboveComposer?: ReactNode
  readonly records: readonly TimelineEntry[]
  /** Threads that came back from being set aside. */
  readonly backs: readonly Pick<TimelineEntry, 'id' | 'at'>[]
  readonly outputs: readonly Output[]
  readonly onCreateCard?: (message: { id: string; text: string; authorName: string }) => void
  /** Comes into view. With another number it does so again. */
  readonly focusMessage?: { readonly id: string; readonly n: number }
}

/** The conversation with the project's coordinator. */
export function ProjectChatPane(props: ProjectChatPaneProps) {
  const { projectId, viewerId, leading, trailing, records, backs, outputs, onCreateCard, focusMessage } = props
  useReadOnView(projectId)
  const timeoutNote = useTimeoutNote()
  const port = coordinatorSessionPort(projectId)
  const session = useSession(port, viewerId)
  const { items, send } = session
  useTellSession(session, viewerId)
  const { name = '' } = use(ProjectPlaceContext) ?? {}
  useTellNews(useAskNews(projectId, ({ kind }) => (kind === 'thread' ? SOME_THREAD : name)))
  const { openingId, problem, open } = useOpenOutput()
  const silence = use(BotSilenceContext)
  const canWrite = props.canWrite && silence === undefined
  const { openOutput } = useSteady({ openOutput: (output: Output) => void open(output) })
  const now = useToday()
  const rows = useMemo(
    () => projectRecordRows({ projectId, records, backs, outputs, now, openingId, openOutput }),
    [projectId, records, backs, outputs, now, openingId, openOutput],
  )
  const runs = useMemo(() => interleaveChatAndRecords(sessionRowNodes(items, sessionRows), rows), [items, rows])

  const { ref, show, toEnd } = useStickToBottom()
  const found = useScrollToMessage(focusMessage, runs, ref, show)
  const failedMessages = useFailedMessages(session)
  const rowActions = useMemo(
    () => ({ ...failedMessages, onCreateCard, highlightedKey: found?.id, highlightedFading: found?.fading }),
    [failedMessages, onCreateCard, found?.id, found?.fading],
  )

  const { field, text, setText, hasFailed, submit } = useSessionText(projectId, items)
  const submitWith = async (attach: SessionAttachments) => {
    if (!canWrite || !composerReadiness(text, attach).ready) return
    toEnd()
    await submit((words, messageId) => sendWithFiles(attach, files => send(words, messageId, files)))
  }
  const sendGif = (gif: Parameters<typeof gifMessage>[0]) => {
    toEnd()
    void send(gifMessage(gif), randomId(), []).catch(() => {}) // the row says so
  }

  return (
    <>
      <MwShellHeader placement="flow" data-slot="pane-header">
        <PanelHeader>
          {leading}
          {trailing && <MwPanelHeaderActions>{trailing}</MwPanelHeaderActions>}
        </PanelHeader>
      </MwShellHeader>
      <ProjectFileDrop place={projectId} disabled={!canWrite}>
        {attach => (
          <>
            <SessionScroller ref={ref} role="log" aria-live="off" aria-label="Messages">
              <FailureCallout title={problem?.title}>{problem?.detail}</FailureCallout>
              <SessionRowActionsContext value={rowActions}>
                <ProjectChatBody runs={runs} viewerId={viewerId} />
              </SessionRowActionsContext>
            </SessionScroller>
            <div {...writesTo(canWrite === undefined ? undefined : projectId)} {...stylex.props(styles.foot)}>
              {props.aboveComposer}
              {!canWrite && !timeoutNote && silence && <MutedText>{silence}</MutedText>}
              {canWrite !== undefined && timeoutNote && (
                <ClosedComposer label={composerTexts.projectComposer} note={timeoutNote} />
              )}
              {canWrite && !timeoutNote && (
                <ProjectComposer
                  field={field}
                  text={text}
                  setText={setText}
                  failed={hasFailed}
                  working={isSessionBusy(items)}
                  attach={attach}
                  onSubmit={() => void submitWith(attach)}
                  onSendGif={sendGif}
                  onStop={() => void afterLastWords(port, port.stop)}
                />
              )}
            </div>
          </>
        )}
      </ProjectFileDrop>
    </>
  )
}

const styles = stylex.create({
  foot: {
    display: 'flex',
    flexDirection: 'column',
    gap: spaceTokens.size2,
    paddingBlockEnd: spaceTokens.size3,
    paddingInline: spaceTokens.size4,
  },
})
