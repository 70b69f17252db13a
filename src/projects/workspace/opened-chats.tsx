import * as stylex from '@stylexjs/stylex'
import { memo, Suspense, useMemo } from 'react'
import { QuietButton } from '#design/button/button.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { IsPaneShownContext } from '#src/conversation/news/tell-news.ts'
import { ProjectPlaceContext } from '#src/conversation/timeline/project-place.ts'
import type { ChatTarget, EngineThread } from '../rows/work-rows.ts'
import { OpenedThreadPane } from './late-views.ts'
import { focusThread } from './focus-thread.ts'
import type { ViewWays } from './use-workspace-views.ts'

type Around = {
  readonly projectId: string
  readonly projectName: string
  readonly serverId?: string
  readonly viewerId?: string
  readonly canManageServer: boolean
  readonly canEdit: boolean
  readonly ways: ViewWays
}

type OpenedChatsProps = Around & {
  readonly chats: readonly ChatTarget[]
  readonly threads: readonly EngineThread[]
  /** The one that shows. The others keep their text and where they were read. */
  readonly shown: string | undefined
}

/** The threads that were opened in the workspace, as long as the project has them. */
export const OpenedChats = ({ chats, threads, shown, ...around }: OpenedChatsProps) =>
  threads
    .filter(({ id }) => chats.some(chat => chat.id === id))
    .map(({ id, card }) => <OpenedChat key={id} {...around} threadId={id} card={card} shown={id === shown} />)

type OpenedChatProps = Around & { readonly threadId: string; readonly card?: string; readonly shown: boolean }

/** Drawn anew only when something of its own changes, not with every news of the project. */
const OpenedChat = memo(function OpenedChat({ ways, card, shown, ...thread }: OpenedChatProps) {
  const { projectId, projectName, canEdit } = thread
  const place = useMemo(
    () => ({ id: projectId, name: projectName, readOnly: !canEdit }),
    [projectId, projectName, canEdit],
  )
  return (
    <div hidden={!shown} inert={!shown} {...stylex.props(styles.chat)}>
      <IsPaneShownContext value={shown}>
        <ProjectPlaceContext value={place}>
          <Suspense>
            <OpenedThreadPane
              {...thread}
              onHome={() => {
                ways.choose('overview')
                focusThread(thread.threadId)
              }}
              onOpenThread={id => void ways.openThread(id)}
              banner={
                card && (
                  <QuietButton onClick={() => ways.addView('tickets')} className={cardButton}>
                    <MwIcon name="kanban" />
                    {card}
                  </QuietButton>
                )
              }
            />
          </Suspense>
        </ProjectPlaceContext>
      </IsPaneShownContext>
    </div>
  )
})

const styles = stylex.create({
  chat: {
    display: { default: 'flex', ':is([hidden])': 'none' },
    flexBasis: 0,
    flexDirection: 'column',
    flexGrow: 1,
    minHeight: 0,
    minWidth: 0,
    overflow: 'auto',
  },
  card: { alignSelf: 'start' },
})

const { className: cardButton } = stylex.props(styles.card)
