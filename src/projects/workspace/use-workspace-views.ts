import { useLocation } from '@tanstack/react-router'
import { use, useEffect, useMemo, useReducer } from 'react'
import { isExploring } from '#src/agent/components/exploring.ts'
import { useFollowedItem } from '#src/agent/following/opened-items.ts'
import { arriveAt } from '#src/host/arrival.ts'
import { getRemembered, remember } from '#src/host/remembered.ts'
import { useSteady } from '#src/lib/use-steady.ts'
import { useNavigateTo } from '#src/navigation/navigation.ts'
import { projectLocationKey } from '#src/navigation/project-location.ts'
import { channelSearch, stringifySearch } from '#src/navigation/route-search.ts'
import { WorkspacePanesContext } from '#src/navigation/workspace-panes.ts'
import { type AddableView, formatAddedViews, parseAddedViews, type ProjectView } from '../layout/project-views.ts'
import type { ChatTarget, EngineThread } from '../rows/work-rows.ts'
import { changeViews, initialViews, isSameSearch, type ViewsState, type WorkspaceSearch } from './views-state.ts'

type Place = { readonly projectId: string; readonly serverId?: string; readonly viewerId?: string }

/** The same functions for as long as the workspace is open. */
export type ViewWays = {
  readonly choose: (view: ProjectView) => void
  /** Shows a view among the tabs from now on, and goes there. */
  readonly addView: (view: AddableView) => void
  /** Only one of the project's; others can't be opened here. */
  readonly openThread: (threadId: string) => boolean
  readonly openChat: (chat: ChatTarget) => void
  /** Opens a thread as soon as the project lists it. */
  readonly openStarted: (threadId: string) => void
  readonly openCard: (cardId: string) => void
  readonly openMessage: (messageId: string) => void
  readonly choosePane: (pane: ViewsState['pane']) => void
  readonly openPanel: (open: boolean) => void
  /** Gives the project the whole width. */
  readonly focusProject: (focused: boolean) => void
  readonly goHome: () => void
}

/** Follows the address, and changes it with the view. */
export function useWorkspaceViews(
  place: Place,
  threads: readonly EngineThread[],
): { readonly state: ViewsState; readonly ways: ViewWays } {
  const { projectId, serverId, viewerId } = place
  const { setProjectPanelOpen, setProjectFocused } = use(WorkspacePanesContext)
  const navigateTo = useNavigateTo()
  const address = useLocation({ select: ({ search }) => search })
  const search = useMemo(() => workspaceSearch(address), [address])
  const storedUnder = viewerId && projectLocationKey(viewerId, projectId, 'tab')

  const [state, change] = useReducer(changeViews, null, () =>
    initialViews(search, parseAddedViews(storedUnder ? getRemembered(storedUnder) : '')),
  )
  if (!isSameSearch(search, state.search)) change({ type: 'searched', search })
  /** Keeps what else the address says. */
  const goTo = (next: Partial<Record<keyof WorkspaceSearch, string | undefined>>, replace = false) => {
    if (serverId)
      navigateTo(`/channels/${serverId}/${projectId}${stringifySearch({ ...address, ...next })}`, { replace })
  }
  const { tab, message } = search
  const { dropMessage } = useSteady({ dropMessage: () => goTo({ message: undefined }, true) })
  useEffect(() => {
    if (tab) setProjectPanelOpen(true)
    if (!message) return
    setProjectFocused(false)
    dropMessage() // else the same link would do nothing the next time
  }, [tab, message, setProjectPanelOpen, setProjectFocused, dropMessage])
  const ways = useSteady<ViewWays>({
    choose(view) {
      change({ type: 'chosen', view })
      // An agent that only looks into a tab leaves no steps behind, and the address says where to go back to.
      if (isExploring()) return
      setProjectPanelOpen(true)
      goTo({
        tab: view === 'overview' ? undefined : view,
        card: view === 'tickets' ? search.card : undefined,
        message: undefined,
        thread: undefined,
      })
    },
    addView(view) {
      const added = changeViews(state, { type: 'added', view }).added
      change({ type: 'added', view })
      if (storedUnder) remember(storedUnder, formatAddedViews(added))
      ways.choose(view)
    },
    openThread(threadId) {
      const thread = threads.find(({ id }) => id === threadId)
      if (thread) ways.openChat(targetOf(thread))
      return thread !== undefined
    },
    openChat(chat) {
      if (chat.id === projectId) return ways.goHome()
      change({ type: 'chatOpened', chat })
      setProjectPanelOpen(true)
      arriveAt(chat.id)
    },
    openStarted: id => change({ type: 'threadAsked', id }),
    openCard(id) {
      ways.addView('tickets')
      change({ type: 'cardAsked', id })
    },
    openMessage(id) {
      setProjectFocused(false)
      change({ type: 'messageAsked', id })
    },
    choosePane: pane => change({ type: 'paneChosen', pane }),
    openPanel: setProjectPanelOpen,
    focusProject: setProjectFocused,
    goHome() {
      change({ type: 'wentHome' })
      setProjectFocused(false)
      goTo({ tab: undefined, card: undefined, message: undefined, thread: undefined })
    },
  })

  const shownChat = state.view === 'chat' ? state.chatId : state.pendingThread
  useFollowedItem(`chats:${projectId}`, shownChat, id =>
    change(id ? { type: 'threadAsked', id } : { type: 'chosen', view: search.tab ?? 'overview' }),
  )

  const pending = threads.find(({ id }) => id === state.pendingThread)
  const isPendingKnown = pending !== undefined
  const openPending = useSteady({
    open() {
      if (!pending) return
      ways.openChat(targetOf(pending))
      // Else the same link would do nothing the next time.
      if (search.thread) goTo({ thread: undefined }, true)
    },
  })
  useEffect(() => {
    if (isPendingKnown) openPending.open()
  }, [isPendingKnown, openPending])

  return { state, ways }
}

function workspaceSearch(address: unknown): WorkspaceSearch {
  const { tab, card, message, thread } = channelSearch.parse(address)
  return { tab: tab === 'overview' ? undefined : tab, card, message, thread }
}

const targetOf = ({ id, title, url }: EngineThread): ChatTarget => ({ id, name: title, url, kind: 'thread' })
