import { useState } from 'react'
import { SmallButton } from '#design/button/button.tsx'
import { IconButton } from '#design/button/icon-button.tsx'
import { OptionSelect } from '#design/choices/option-select.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { FailureCallout } from '#design/notices/failure-callout.tsx'
import {
  MwDialogBody,
  MwDialogDescription,
  MwDialogFooter,
  MwDialogHeader,
  MwDialogTitle,
} from '#design/overlays/dialog-parts.tsx'
import { OpenDialog } from '#design/overlays/dialog.tsx'
import { MwTicketStatus } from '#design/ticket/ticket-marks.tsx'
import { MwTicketProperty } from '#design/ticket/ticket.tsx'
import { MwHeading } from '#design/type/heading.tsx'
import { MutedText, Text } from '#design/type/text.tsx'
import { type Card, cardStates } from '#modules/card/data.ts'
import { cardStateLabels, cardStateStatus } from '#modules/card/labels.ts'
import { failureMessage } from '#src/backend/failure-message.ts'
import { useBusy } from '#src/forms/use-busy.ts'
import { CardSource } from '../card/card-notices.tsx'
import type { CardSurroundings } from '../card/card-surroundings.ts'
import { CardAddition } from '../card/link-picker.tsx'
import { ProjectThreadItem } from '../rows/thread-item.tsx'
import { ServerCardMeta } from './server-card-face.tsx'
import type { CardsProject, ServerCardRow } from './server-card-rows.ts'

export type ServerCardWays = Pick<CardSurroundings, 'sourcePlaceName' | 'onOpenSourceMessage'> & {
  readonly onOpenThread: (project: CardsProject, threadId: string) => void
  readonly onOpenProject: (project: CardsProject) => void
  readonly onAssignThread: (
    project: CardsProject,
    card: Card,
    threadId: string,
    change: 'addThread' | 'removeThread',
  ) => Promise<void>
}

type ServerCardDetailProps = {
  readonly row: ServerCardRow
  readonly ways: ServerCardWays
  readonly onMove: (to: Card['state']) => void
  readonly onClose: () => void
}

/** A card as the whole server sees it. The rest can be done in its project. */
export function ServerCardDetail({ row, ways, onMove, onClose }: ServerCardDetailProps) {
  const { card, project } = row
  return (
    <OpenDialog onClose={onClose} size="wide" initialFocus="content" data-follow-ignore="">
      <MwDialogHeader>
        <MwDialogDescription>
          <MwIcon name="kanban" size="small" /> {project.name} · {card.key}
        </MwDialogDescription>
        <MwDialogTitle>{card.title}</MwDialogTitle>
      </MwDialogHeader>
      <MwDialogBody>
        <MwRow gap={3}>
          <CardStatus card={card} onMove={project.canEdit ? onMove : undefined} />
          <ServerCardMeta row={row} />
        </MwRow>
        <CardSource
          card={card}
          sourcePlaceName={ways.sourcePlaceName}
          onOpenSourceMessage={ways.onOpenSourceMessage}
          onClose={onClose}
        />
        {card.body && (
          <Text as="p" style={{ whiteSpace: 'pre-wrap' }}>
            {card.body}
          </Text>
        )}
        <CardThreads key={card.id} row={row} ways={ways} />
      </MwDialogBody>
      <MwDialogFooter>
        <SmallButton onClick={() => ways.onOpenProject(project)}>
          <MwIcon name="kanban" size="small" />
          {`Open in ${project.name}`}
        </SmallButton>
      </MwDialogFooter>
    </OpenDialog>
  )
}

type CardStatusProps = { readonly card: Card; readonly onMove: ((to: Card['state']) => void) | undefined }

const CardStatus = ({ card: { state }, onMove }: CardStatusProps) =>
  onMove ? (
    <div style={{ width: '10rem' }}>
      <OptionSelect
        label="Status"
        options={cardStates.map(option => ({ value: option, label: cardStateLabels[option] }))}
        value={state}
        onChoose={onMove}
      />
    </div>
  ) : (
    <MwTicketProperty>
      <MwTicketStatus status={cardStateStatus[state]} aria-hidden="true" />
      {cardStateLabels[state]}
    </MwTicketProperty>
  )

function CardThreads({ row, ways }: Pick<ServerCardDetailProps, 'row' | 'ways'>) {
  const { card, project, threads } = row
  const [failure, setFailure] = useState<string>()
  const [isBusy, assign] = useBusy(async (threadId: string, change: 'addThread' | 'removeThread') => {
    setFailure(undefined)
    try {
      await ways.onAssignThread(project, card, threadId, change)
    } catch (error) {
      setFailure(failureMessage(error, 'Couldn’t change the card’s threads. Try again.'))
    }
  })
  const others = project.threads.filter(({ id, state }) => state !== 'done' && !card.threadIds.includes(id))
  return (
    <MwStack as="section" gap={2} aria-label="Threads">
      <MwHeading level="h3">Threads</MwHeading>
      {threads.length === 0 && (
        <MutedText>No threads on this card yet. Attach a thread or open the project to start one.</MutedText>
      )}
      {threads.map(thread => (
        <MwRow key={thread.id} gap={1} wrap={false}>
          <MwStack grow>
            <ProjectThreadItem thread={thread} onOpen={() => ways.onOpenThread(project, thread.id)} />
          </MwStack>
          {project.canEdit && (
            <IconButton
              icon="close"
              iconSize="small"
              tone="muted"
              aria-label={`Take ${thread.title} off this card`}
              title="Take off this card"
              disabled={isBusy}
              onClick={() => void assign(thread.id, 'removeThread')}
            />
          )}
        </MwRow>
      ))}
      {project.canEdit && others.length > 0 && (
        <MwRow>
          <CardAddition
            label="Add a thread to this card"
            placeholder="Add a thread"
            options={others.map(thread => ({ value: thread.id, label: thread.title }))}
            disabled={isBusy}
            onPick={id => void assign(id, 'addThread')}
          />
        </MwRow>
      )}
      <FailureCallout>{failure}</FailureCallout>
    </MwStack>
  )
}
