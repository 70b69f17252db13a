import { Suspense, useMemo, useState } from 'react'
import { Button, OutlineButton } from '#design/button/button.tsx'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { cardRecords } from '#modules/card/records.ts'
import { threadRecords } from '#modules/thread/records.ts'
import { toastFailure, withFailureMessage } from '#src/backend/backend.ts'
import { settleCommand } from '#src/backend/modules/settle-command.ts'
import { NameDialog } from '#src/forms/name-dialog.tsx'
import { QuestionDialog } from '#src/forms/question-dialog.tsx'
import { deletePlace } from '#src/host/drafts/lost-drafts.ts'
import { useKeyed } from '#src/lib/kept-keys.ts'
import { oneAtATime } from '#src/lib/one-at-a-time.ts'
import { useSteady } from '#src/lib/use-steady.ts'
import { waitHere } from '#src/lib/wait-here.ts'
import { directRequest } from '#src/records/commands/direct-request.ts'
import { useRecords } from '#src/records/records-binding.tsx'
import type { ThreadAction } from '../rows/thread-item.tsx'
import type { EngineThread, WorkRow } from '../rows/work-rows.ts'
import { SetAsideDialog } from '../workspace/late-views.ts'
import { rowKeeper } from '../workspace/row-keeper.ts'
import { type CardToStart, cardBrief, isGoing, type ThreadMove, threadMoves, titleOfFork } from './thread-menu.ts'

const MAX_NAME = 100
const DELETES = 'Its work stops, and its conversation goes with it for everybody. This can’t be undone.'
const NOT_UPDATED = 'Couldn’t update the thread. Try again.'

type Around = {
  readonly projectId: string
  readonly threads: readonly EngineThread[]
  /** The thread that is open beside the chat. */
  readonly chatId?: string
  readonly openChat: (chat: WorkRow['chat']) => void
  /** Opens a thread that was just started, once the project lists it. */
  readonly openStarted: (threadId: string) => void
  readonly showThreads: () => void
  readonly refetch: () => Promise<void>
}

/** What is done with a project's threads from outside of them. */
export function useWorkspaceThreadActions(around: Around) {
  const { projectId, threads, chatId, openChat, openStarted, showThreads, refetch } = around
  const { commands } = useRecords(threadRecords)
  const cards = useRecords(cardRecords).commands
  const [asked, setAsked] = useState<{ readonly move: 'rename' | 'setAside' | 'remove'; readonly row: WorkRow }>()
  const close = () => setAsked(undefined)

  const move = async (id: string, to: 'finish' | 'reopen') => {
    const verb = to === 'finish' ? 'resolve' : 'reopen'
    const isMoved = await toastFailure(
      settleCommand(commands[to]({ id })).then(() => true),
      `Couldn’t ${verb} the thread. Try again.`,
    )
    if (isMoved) void refetch()
    return isMoved
  }
  const stop = (id: string) => settleCommand(commands.stop({ id }, directRequest('thread.stop', id)))
  const keyed = useKeyed()
  /** A thread that shows by now makes the same again another one. */
  const start = (deed: string, target: string, input: Parameters<typeof commands.start>[0]) =>
    keyed(`${deed} ${target}`, key => commands.start(input, directRequest(deed, target, key)).settled, {
      sent: [input, threads.filter(({ title }) => title === input.title).length],
    })
  const update = async (change: Promise<unknown>) => {
    const isChanged = await toastFailure(
      change.then(() => true),
      NOT_UPDATED,
    )
    if (isChanged) void refetch()
  }

  const run = {
    open: ({ chat }: WorkRow) => openChat(chat),
    rename: (row: WorkRow) => setAsked({ move: 'rename', row }),
    setAside: (row: WorkRow) => setAsked({ move: 'setAside', row }),
    fork: ({ id, title }: WorkRow) =>
      oneAtATime(`fork ${id}`, async () => {
        const input = { projectId, title: titleOfFork(title), from: { threadId: id, kind: 'fork' as const } }
        const forking = toastFailure(start('thread.fork', id, input), 'Couldn’t fork the thread. Try again.')
        const { answer: fork, isHere } = await waitHere(forking)
        if (fork && isHere) openStarted(fork.id)
      }),
    async stop({ id }: WorkRow) {
      if (await toastFailure(stop(id), 'Couldn’t stop the thread. Try again.'))
        defaultToaster.success('Thread stopped.')
    },
    reopen: ({ id }: WorkRow) => move(id, 'reopen'),
    async finish({ id }: WorkRow) {
      const { answer: isResolved, isHere } = await waitHere(move(id, 'finish'))
      if (!isResolved) return
      if (isHere) showThreads()
      const onAction = () => void move(id, 'reopen')
      defaultToaster.success('Thread resolved.', { action: { label: 'Undo', onAction } })
    },
    remove: (row: WorkRow) => setAsked({ move: 'remove', row }),
  }
  const remove = async ({ id }: WorkRow) => {
    const state = stateOf(id)
    if (isGoing(state) && !(await toastFailure(stop(id), 'Couldn’t stop the thread. Try again.'))) return
    const removal = () => settleCommand(commands.remove({ id }, directRequest('thread.remove', id))).then(() => true)
    if (!(await deletePlace(id, () => toastFailure(removal(), 'Couldn’t delete the thread. Try again.')))) return
    if (isOpen(id)) showThreads()
    defaultToaster.success('Thread deleted.')
  }
  const stateOf = (id: string) => threads.find(thread => thread.id === id)?.state

  const { perform, isOpen } = useSteady({
    perform: (chosen: ThreadMove, row: WorkRow) => void run[chosen](row),
    isOpen: (id: string) => id === chatId,
  })
  const [keepStates] = useState(() => rowKeeper<Pick<EngineThread, 'id' | 'state'>>())
  const states = useMemo(() => keepStates(threads.map(({ id, state }) => ({ id, state }))), [keepStates, threads])
  /** Another function only when some thread can be moved on in another way. */
  const actionsOf = useMemo(
    () =>
      (row: WorkRow): readonly ThreadAction[] =>
        threadMoves(states.find(({ id }) => id === row.id)?.state).map(({ move: chosen, label }) => ({
          label,
          onSelect: () => perform(chosen, row),
        })),
    [states, perform],
  )

  return {
    actionsOf,

    /** Fails when no thread could be started. */
    async startForCard(card: CardToStart): Promise<void> {
      const brief = { projectId, title: card.title, brief: cardBrief(card) }
      const starting = withFailureMessage(
        start('thread.card', card.id, brief),
        'Couldn’t start a thread for this card.',
      )
      const { answer, isHere } = await waitHere(starting)
      const link = { projectId, id: card.id, threadId: answer.id }
      const linking = cards.addThread(link, directRequest('card.thread', card.id, answer.id))
      await toastFailure(settleCommand(linking), 'Started the thread, but couldn’t link it to the card.')
      if (isHere) openStarted(answer.id)
    },

    dialog: asked && (
      <>
        {asked.move === 'rename' && (
          <NameDialog
            title="Rename thread"
            initial={threads.find(({ id }) => id === asked.row.id)?.title ?? asked.row.chat.name}
            action="Rename"
            maxLength={MAX_NAME}
            onSubmit={async title => {
              const { id } = asked.row
              const renaming = commands.rename({ id, title }, { replaces: threads.find(thread => thread.id === id) })
              const renamed = await withFailureMessage(settleCommand(renaming), NOT_UPDATED)
              void refetch()
              return renamed
            }}
            onClose={close}
          />
        )}
        {asked.move === 'remove' && (
          <QuestionDialog title={`Delete “${asked.row.title}”?`} description={DELETES} onClose={close}>
            <OutlineButton onClick={close}>Keep it</OutlineButton>
            <Button
              variant="destructive"
              data-agent-confirm={`Delete “${asked.row.title}”? ${DELETES}`}
              onClick={() => {
                close()
                void remove(asked.row)
              }}
            >
              Delete thread
            </Button>
          </QuestionDialog>
        )}
        {asked.move === 'setAside' && (
          <Suspense>
            <SetAsideDialog
              title={asked.row.title}
              open
              onOpenChange={open => !open && close()}
              onSet={until => {
                close()
                const { id } = asked.row
                const aside = { id, until: new Date(until).toISOString() }
                void update(settleCommand(commands.setAside(aside, directRequest('thread.setAside', id))))
              }}
            />
          </Suspense>
        )}
      </>
    ),
  }
}
