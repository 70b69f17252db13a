import * as stylex from '@stylexjs/stylex'
import type { ReactNode } from 'react'
import { MwPanelHeaderTitle, PanelHeader } from '#design/frame/panel-header.tsx'
import { MwShellHeader } from '#design/frame/shell-header.tsx'
import { Skeleton } from '#design/indicators/skeleton.tsx'
import { MwGrid } from '#design/layout/stacks.tsx'
import { LoadFailed } from '#design/states/load-failed.tsx'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import type { Card } from '#modules/card/data.ts'
import { cardMoveCommands, cardStateLabels } from '#modules/card/labels.ts'
import { cardRecords } from '#modules/card/records.ts'
import { toastFailure, withFailureMessage } from '#src/backend/failure-message.ts'
import { settleCommand } from '#src/backend/modules/settle-command.ts'
import { useIsTimedOut } from '#src/conversation/composer/timeout.ts'
import { useProjectsCards, useProjectsThreads } from '#src/places/projects/use-projects-views.ts'
import { useServerProjects } from '#src/places/projects/use-server-projects.ts'
import { directRequest } from '#src/records/commands/direct-request.ts'
import { useRecords } from '#src/records/records-binding.tsx'
import type { CardSurroundings } from '../card/card-surroundings.ts'
import type { CardsProject } from './server-card-rows.ts'
import { ServerCardsBoard } from './server-cards-board.tsx'

type ServerCardsProps = Pick<CardSurroundings, 'sourcePlaceName' | 'onOpenSourceMessage'> & {
  readonly serverId: string
  readonly viewerId: string
  readonly canManageServer: boolean
  readonly leading?: ReactNode
  readonly trailing?: ReactNode
  readonly onOpenThread: (threadId: string) => void
  readonly onOpenProject: (projectId: string) => void
}

/** The cards of a server, wherever they belong. */
export function ServerCards(props: ServerCardsProps) {
  const { leading, trailing, sourcePlaceName, onOpenSourceMessage, onOpenThread, onOpenProject } = props
  const { projects, failed, retry } = useCardsProjects(props)
  const actions = useCardActions()
  return (
    <section aria-label="Cards" {...stylex.props(styles.screen)}>
      <MwShellHeader placement="flow" data-slot="pane-header">
        <PanelHeader>
          {leading}
          <MwPanelHeaderTitle icon="kanban">Cards</MwPanelHeaderTitle>
          {trailing}
        </PanelHeader>
      </MwShellHeader>
      {projects ? (
        <ServerCardsBoard
          projects={projects}
          ways={{
            sourcePlaceName,
            onOpenSourceMessage,
            onOpenThread: (_, threadId) => onOpenThread(threadId),
            onOpenProject: ({ id }) => onOpenProject(id),
            onAssignThread: actions.assignThread,
          }}
          onMoveCard={actions.move}
          onNewCard={actions.make}
        />
      ) : failed ? (
        <LoadFailed what="the cards" onRetry={retry} />
      ) : (
        <MwGrid columns={3} gap={3} padding={4} role="status" aria-label="Loading cards">
          <Skeleton variant="card" />
          <Skeleton variant="card" />
          <Skeleton variant="card" />
        </MwGrid>
      )}
    </section>
  )
}

/** The projects of a server with their cards. Threads that can't be read hold back nothing. */
function useCardsProjects({ serverId, viewerId, canManageServer }: ServerCardsProps) {
  const server = useServerProjects(serverId)
  const ids = server.activeProjects.map(({ id }) => id)
  const cards = useProjectsCards(ids)
  const threads = useProjectsThreads(ids)
  const isMuted = useIsTimedOut()
  const isReady = server.ready && !cards.loading && cards.error === undefined
  const failed = server.ready ? cards.error !== undefined && !cards.loading : server.error !== undefined

  const projects = server.activeProjects.map(({ id, name, members }): CardsProject => ({
    id,
    name,
    canEdit:
      !isMuted &&
      (canManageServer || members.some(member => member.id === viewerId && member.rights.includes('write'))),
    cards: cards.byProject.get(id) ?? [],
    threads: threads.byProject.get(id) ?? [],
  }))
  const retry = () => {
    void server.refetch()
    cards.retry()
    threads.retry()
  }
  return { projects: isReady ? projects : undefined, failed, retry }
}

function useCardActions() {
  const { commands } = useRecords(cardRecords)
  const direct = { direct: true }
  const moveTo = ({ projectId, id }: Card, state: Card['state'], replaces: Card, order?: number) =>
    settleCommand(commands[cardMoveCommands[state]]({ projectId, id, order }, { ...direct, replaces }))
  return {
    move: async (_: CardsProject, card: Card, to: Card['state']): Promise<void> => {
      const moved = await withFailureMessage(moveTo(card, to, card), 'Couldn’t move the card.')
      const undo = () => void toastFailure(moveTo(card, card.state, moved, card.order), 'Couldn’t undo.')
      defaultToaster.success(`Moved to ${cardStateLabels[to]}`, { action: { label: 'Undo', onAction: undo } })
    },
    assignThread: async (_: CardsProject, card: Card, threadId: string, change: 'addThread' | 'removeThread') => {
      const { projectId, id } = card
      const command = commands[change]({ projectId, id, threadId }, direct)
      await withFailureMessage(settleCommand(command), 'Couldn’t update the card’s threads.')
    },
    make: async ({ id: projectId }: CardsProject, title: string, textId: string): Promise<void> => {
      const creating = commands.create({ projectId, title }, directRequest('card.create', projectId, textId))
      await withFailureMessage(settleCommand(creating), 'Couldn’t make the card.')
    },
  }
}

const styles = stylex.create({
  screen: { display: 'flex', flexDirection: 'column', flexGrow: 1, height: '100%', minHeight: 0, minWidth: 0 },
})
