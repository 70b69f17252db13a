import { useMemo } from 'react'
import type { BackgroundMessage } from '#modules/background-message/data.ts'
import { backgroundMessageRecords } from '#modules/background-message/records.ts'
import type { AnswerSets } from '#modules/background-message/row-parts.ts'
import type { Party } from '#modules/fields.ts'
import { projectRecords } from '#modules/project/records.ts'
import type { z } from '#core/zod.ts'
import { useRecords, useRecordsView } from '#src/records/records-binding.tsx'
import { useRows } from '#src/records/use-rows.ts'
import { RecordActor } from '../system-rows/record-line.tsx'
import type { TimelinePlace } from '../timeline/project-place.ts'
import { backgroundMessageLook, type NamedParty } from './background-message-look.ts'
import { channelMessageLink } from './channel-message-link.ts'
import { EventRow } from './event-row.tsx'
import { RecordNotice } from './record-notice.tsx'
import { SOME_THREAD, useThreadTitles } from './thread-titles.ts'

type RowProps = { readonly id: string; readonly place: TimelinePlace }

/** What one session wrote to another. */
export function BackgroundMessageRow({ id, place }: RowProps) {
  const { collections } = useRecords(backgroundMessageRecords)
  const { data: listed, status: listStatus } = useListed(place.projectId)
  const found = listed?.find(message => message.id === id)
  // One that is too old for the place's list is read by itself.
  const isMissing = listStatus !== 'loading' && !found
  const { data, status } = useRows(collections.BackgroundMessage, isMissing ? { id } : undefined)
  const message = found ?? data[0]
  return message ? <Sent message={message} place={place} /> : <RecordNotice status={isMissing ? status : 'loading'} />
}

function Sent({ message, place }: { readonly message: BackgroundMessage; readonly place: TimelinePlace }) {
  const { id, text, sentAt, from, to, fromPlace, toPlace } = message
  const { projectId, projectName, serverId, threadPath } = place
  const titleOf = useThreadTitles(projectId)
  const otherId = fromPlace === projectId ? toPlace : fromPlace
  const otherName = useProjectName(otherId === projectId ? undefined : otherId)

  const named = ({ kind, id: partyId }: z.output<typeof Party>, placeId: string): NamedParty => {
    const project = { id: placeId, name: placeId === projectId ? projectName : (otherName ?? 'Another project') }
    if (kind !== 'thread') return { kind: 'coordinator', id: partyId, name: project.name, project }
    return { kind, id: partyId, name: titleOf(partyId) ?? SOME_THREAD, project }
  }
  const look = backgroundMessageLook(
    { id, from: named(from, fromPlace), to: named(to, toPlace) },
    projectId,
    {
      projectLink: project => (serverId ? channelMessageLink(serverId, project, id) : undefined),
      threadLink: threadPath,
    },
    useAnswers(message, projectId),
  )
  if (!look) return <RecordNotice status="error" />
  const { lead, actor, state } = look
  return (
    <EventRow time={sentAt} state={state} body={<span>{text}</span>}>
      {lead} {'href' in actor ? <RecordActor render={<a href={actor.href} />}>{actor.name}</RecordActor> : actor.name}
    </EventRow>
  )
}

function useProjectName(id: string | undefined): string | undefined {
  const { collections } = useRecords(projectRecords)
  return useRows(collections.Project, id === undefined ? undefined : { id }).data[0]?.name
}

const useListed = (placeId: string) => useRecordsView(backgroundMessageRecords, 'listForPlace', { placeId })

/** A message that is too old for the place's list isn't said to wait for an answer. */
function useAnswers({ id, replyTo }: BackgroundMessage, placeId: string): AnswerSets {
  const { data: listed } = useListed(placeId)
  return useMemo(() => {
    const isWaiting = listed?.some(message => message.id === id) && !listed.some(message => message.replyTo === id)
    return { answers: new Set(replyTo && [id]), answered: new Set(isWaiting ? [] : [id]) }
  }, [listed, id, replyTo])
}
