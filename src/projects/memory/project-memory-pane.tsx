import { useState } from 'react'
import { Skeleton } from '#design/indicators/skeleton.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { FailureCallout } from '#design/notices/failure-callout.tsx'
import { memoryRecords } from '#modules/memory/records.ts'
import { useOpenedItem } from '#src/agent/following/opened-items.ts'
import { deletePlace, showLostDrafts } from '#src/host/drafts/lost-drafts.ts'
import { useGoneFrom } from '#src/lib/use-effects.ts'
import { useProjectThreadRows } from '#src/places/projects/use-project-threads.ts'
import { useRecords } from '#src/records/records-binding.tsx'
import { useRows } from '#src/records/use-rows.ts'
import { usePeopleAndBots } from '../data/use-people-and-bots.ts'
import { ActionRow } from '../rows/action-row.tsx'
import { AddMemoryEntry } from './add-memory-entry.tsx'
import { AskMemoryChange, type AskMemoryChangeProps } from './ask-memory-change.tsx'
import { entryPlace, MemoryEntryView } from './memory-entry.tsx'
import { MemoryIndex } from './memory-index.tsx'

type Named = { readonly id: string; readonly name: string }
type ProjectMemoryPaneProps = {
  readonly projectId: string
  readonly people: readonly Named[]
  readonly bots: readonly Named[]
  /** Asks the coordinator to change something. */
  readonly onAsk?: AskMemoryChangeProps['onAsk']
}

const nameOf = ({ name }: { readonly name: string }) => [name, name] as const

/** What a project remembers for its threads. */
export function ProjectMemoryPane({ projectId, people, bots, onAsk }: ProjectMemoryPaneProps) {
  const { collections, commands } = useRecords(memoryRecords)
  const { status, data: entries } = useRows(collections.Summary, { placeId: projectId })
  const threads = useProjectThreadRows(projectId)
  const { whoIs } = usePeopleAndBots(people, bots)
  const [openedName, setOpenedName] = useOpenedItem(`memory:${projectId}`)
  const [removal, setRemoval] = useState<{ readonly name: string; readonly failed: boolean }>()
  useGoneFrom(`memory:${projectId}`, status === 'loading' ? undefined : entries, nameOf, name =>
    showLostDrafts(`“${name}” was removed`, [entryPlace(projectId, name)]),
  )
  const lookups = {
    whoIs,
    threadTitle: (id: string) => threads.find(thread => thread.id === id)?.title,
  }

  if (openedName !== undefined) {
    const ofOpened = removal?.name === openedName ? removal : undefined
    const remove = async (name: string) => {
      setRemoval({ name, failed: false })
      const input = { placeId: projectId, name }
      const ok = await deletePlace(
        entryPlace(projectId, name),
        async () => (await commands.remove(input, { direct: true }).result).ok,
      )
      setRemoval(ok ? undefined : { name, failed: true })
      if (ok) setOpenedName(current => (current === name ? undefined : current))
    }
    return (
      <section aria-label="Memory">
        <MemoryEntryView
          placeId={projectId}
          name={openedName}
          lookups={lookups}
          onBack={() => {
            setOpenedName(undefined)
            setRemoval(undefined)
          }}
          onRemove={() => void remove(openedName)}
          removeFailed={ofOpened?.failed === true}
          isRemoving={ofOpened?.failed === false}
        />
      </section>
    )
  }
  return (
    <MwStack as="section" gap={4} aria-label="Memory">
      {entries.length > 0 ? (
        <MemoryIndex entries={entries} lookups={lookups} onOpen={setOpenedName} />
      ) : status === 'loading' ? (
        <Skeleton variant="card" />
      ) : status === 'error' ? (
        <FailureCallout onRetry={() => collections.Summary.restart()}>
          Couldn’t load the memory. Try again in a moment.
        </FailureCallout>
      ) : (
        <ActionRow
          title="Nothing remembered yet"
          description="Bots save decisions and learnings here for future threads."
        />
      )}
      <MwRow justify="end">
        <AddMemoryEntry placeId={projectId} taken={entries.map(({ name }) => name)} onAdded={setOpenedName} />
      </MwRow>
      {onAsk && <AskMemoryChange projectId={projectId} onAsk={onAsk} />}
    </MwStack>
  )
}
