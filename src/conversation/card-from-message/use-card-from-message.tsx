import { type ReactNode, Suspense, useMemo, useState } from 'react'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { lateScreen } from '#design/states/late-screen.tsx'
import type { Card } from '#modules/card/data.ts'
import { cardStateLabels } from '#modules/card/labels.ts'
import { projectRecords } from '#modules/project/records.ts'
import { useAllChannels } from '#src/places/directory/use-all-channels.ts'
import { useProjectsCards } from '#src/places/projects/use-projects-views.ts'
import { useRecordsView } from '#src/records/records-binding.tsx'
import { useIsTimedOut } from '../composer/timeout.ts'
import type { CardSource } from './card-from-message-dialog.tsx'
import {
  type CardProject,
  type CardServer,
  openProjectsOf,
  projectsOfServer,
  projectsOfViewer,
} from './card-projects.ts'

// Most messages never become cards.
const CardFromMessageDialog = lateScreen(
  async () => (await import('./card-from-message-dialog.tsx')).CardFromMessageDialog,
)

type CardFromMessageOptions = {
  readonly viewerId: string | undefined
  readonly guest?: boolean
  /** The open one. */
  readonly server?: CardServer
  readonly canManageServer?: boolean
  readonly currentProject?: CardProject & { readonly canEdit: boolean }
  readonly navigate: (path: string) => void
  /** Opens a card of the current project where it is shown. */
  readonly onOpenProjectCard?: (cardId: string) => void
}

type CardFromMessage = {
  /** There is a project that takes cards from this person. */
  readonly canCreateCard: boolean
  readonly openCreateCard: (source: CardSource) => void
  /** The card that was made of a message. */
  readonly cardFor: (messageId: string) => MessageCard | undefined
  readonly openCard: (card: Pick<Card, 'id' | 'projectId'>) => void
  readonly dialog: ReactNode
}

type MessageCard = Pick<Card, 'id' | 'projectId' | 'key' | 'title'> & { readonly status: string }

/** Lets people turn a message into a card of a project, and find the card at the message. */
export function useCardFromMessage(options: CardFromMessageOptions): CardFromMessage {
  const { server, currentProject, navigate, onOpenProjectCard } = options
  const projects = useCardProjects(options)
  const isMuted = useIsTimedOut()
  const [source, setSource] = useState<CardSource>()

  const cardFor = useCardsOfMessages(server ? openProjectsOf(server) : projects.map(({ id }) => id))
  const open = ({ id, projectId }: Pick<Card, 'id' | 'projectId'>) => {
    if (projectId === currentProject?.id && onOpenProjectCard) return onOpenProjectCard(id)
    const project = projects.find(known => known.id === projectId)
    const serverId = project?.serverId ?? server?._id ?? currentProject?.serverId
    navigate(
      serverId
        ? `/channels/${serverId}/${projectId}?tab=tickets&card=${encodeURIComponent(id)}`
        : `/modules/projects/${projectId}/board`,
    )
  }
  const tell = (card: Card) =>
    void defaultToaster.success({ title: `Created ${card.key}`, action: { label: 'Open', onAction: () => open(card) } })
  return {
    canCreateCard: projects.length > 0 && !isMuted,
    openCreateCard: setSource,
    cardFor,
    openCard: open,
    dialog: source && projects.length > 0 && (
      <Suspense>
        <CardFromMessageDialog
          key={`${source.placeId} ${source.messageId}`}
          source={source}
          projects={projects}
          currentProjectId={currentProject?.id}
          onCreated={tell}
          onClose={() => setSource(undefined)}
        />
      </Suspense>
    ),
  }
}

function useCardsOfMessages(projectIds: readonly string[]): CardFromMessage['cardFor'] {
  const { all: cards } = useProjectsCards(projectIds)
  return useMemo(() => {
    const made = new Map(cards.map(card => [card.sourceMessageId, card]))
    return messageId => {
      const card = made.get(messageId)
      return card && { ...card, status: cardStateLabels[card.state] }
    }
  }, [cards])
}

const NONE: readonly CardProject[] = []

function useCardProjects(options: CardFromMessageOptions): readonly CardProject[] {
  const { viewerId, guest = false, server, canManageServer = false, currentProject } = options
  const looksAround = viewerId !== undefined && !guest && !currentProject
  const projects = useRecordsView(projectRecords, 'list', looksAround ? {} : undefined).data ?? []
  const { data: channels = [] } = useAllChannels(looksAround && !server)
  if (viewerId === undefined || guest) return NONE
  if (currentProject) return currentProject.canEdit ? [currentProject] : NONE
  return server
    ? projectsOfServer(projects, server, viewerId, canManageServer)
    : projectsOfViewer(projects, channels, viewerId)
}
