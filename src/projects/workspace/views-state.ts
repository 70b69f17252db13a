import { type AddableView, isAddableView, type ProjectView } from '../layout/project-views.ts'
import type { ChatTarget } from '../rows/work-rows.ts'
import type { OpenCardRequest } from './late-views.ts'

/** What the address asks for. */
export type WorkspaceSearch = {
  /** Absent for the threads. */
  readonly tab?: ProjectView
  readonly card?: string
  readonly message?: string
  readonly thread?: string
}

export type FocusMessage = { readonly id: string; readonly n: number }

/** What of a project is open, and where. */
export type ViewsState = {
  readonly view: ProjectView | 'chat'
  /** Threads that were opened, in that order. They stay as they were left. */
  readonly chats: readonly ChatTarget[]
  /** Which of them shows in the view "chat". */
  readonly chatId?: string
  readonly added: readonly AddableView[]
  /** The side that a narrow window shows. */
  readonly pane: 'coordinator' | 'project'
  /** Opens as soon as the project's threads are known. */
  readonly pendingThread?: string
  readonly openCard?: OpenCardRequest
  readonly focusMessage?: FocusMessage
  /** As it was last followed. */
  readonly search: WorkspaceSearch
}

export type ViewsChange =
  | { readonly type: 'searched'; readonly search: WorkspaceSearch }
  | { readonly type: 'chosen'; readonly view: ProjectView }
  /** Back to the project's chat. */
  | { readonly type: 'wentHome' }
  | { readonly type: 'added'; readonly view: AddableView }
  | { readonly type: 'chatOpened'; readonly chat: ChatTarget }
  | { readonly type: 'paneChosen'; readonly pane: ViewsState['pane'] }
  | { readonly type: 'threadAsked'; readonly id: string }
  | { readonly type: 'cardAsked'; readonly id: string }
  | { readonly type: 'messageAsked'; readonly id: string }

/** `stored` are the views that the person has added before. */
export function initialViews(search: WorkspaceSearch, stored: readonly AddableView[]): ViewsState {
  const { tab = 'overview', thread, message } = search
  return {
    view: tab,
    chats: [],
    added: withView(stored, tab),
    pane: tab === 'overview' ? 'coordinator' : 'project',
    pendingThread: thread,
    focusMessage: message === undefined ? undefined : { id: message, n: 1 },
    search,
  }
}

export function changeViews(state: ViewsState, change: ViewsChange): ViewsState {
  switch (change.type) {
    case 'searched':
      return follow(state, change.search)
    // After another choice, a thread that opens late doesn't take the view back.
    case 'chosen':
      return { ...show(state, change.view), pendingThread: undefined }
    case 'wentHome':
      return { ...show(state, 'overview'), pane: 'coordinator', pendingThread: undefined }
    case 'added':
      return { ...state, added: withView(state.added, change.view) }
    case 'chatOpened': {
      const { chat } = change
      const isKnown = state.chats.some(({ id }) => id === chat.id)
      const chats = isKnown ? state.chats : [...state.chats, chat]
      return { ...state, view: 'chat', chats, chatId: chat.id, pane: 'project', pendingThread: undefined }
    }
    case 'paneChosen':
      return { ...state, pane: change.pane }
    case 'threadAsked':
      return { ...state, pendingThread: change.id }
    case 'cardAsked':
      return { ...state, openCard: next(state.openCard, change.id) }
    case 'messageAsked':
      return { ...state, pane: 'coordinator', focusMessage: next(state.focusMessage, change.id) }
  }
}

export const isSameSearch = (a: WorkspaceSearch, b: WorkspaceSearch): boolean =>
  a.thread === b.thread && a.message === b.message && isSameView(a, b)

const isSameView = (a: WorkspaceSearch, b: WorkspaceSearch) => a.tab === b.tab && a.card === b.card

function follow(state: ViewsState, search: WorkspaceSearch): ViewsState {
  const { tab, card, message, thread } = search
  // A thread or message leaves the address once it is open. That asks for nothing.
  if (thread === undefined && message === undefined && isSameView(state.search, search)) return { ...state, search }
  let followed: ViewsState = { ...state, search, pendingThread: thread ?? state.pendingThread }
  if (tab) followed = { ...show(followed, tab), added: withView(state.added, tab) }
  else if (state.view !== 'chat') followed = { ...followed, view: 'overview' }
  if (card) followed = changeViews(followed, { type: 'cardAsked', id: card })
  if (message) followed = changeViews(followed, { type: 'messageAsked', id: message })
  return followed
}

const show = (state: ViewsState, view: ProjectView): ViewsState => ({
  ...state,
  view,
  chatId: undefined,
  pane: 'project',
})

const withView = (added: readonly AddableView[], view: string): readonly AddableView[] =>
  isAddableView(view) && !added.includes(view) ? [...added, view] : added

/** Another number makes the same thing be asked for again. */
const next = (last: { readonly n: number } | undefined, id: string) => ({ id, n: (last?.n ?? 0) + 1 })
