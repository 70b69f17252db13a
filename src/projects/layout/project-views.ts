import type { IconName } from '#design/icons/icon.tsx'
import type { ChannelTab } from '#src/navigation/route-search.ts'
import { projectViewWords as words } from '../rows/project-words.ts'

/** What the project's pane can show, apart from a thread that was opened in it. */
export type ProjectView = ChannelTab

type ViewRow = { readonly view: ProjectView; readonly label: string; readonly icon: IconName }

/** In the order of their tabs. */
export const projectViewTable = [
  { view: 'overview', label: words.threads, icon: 'checklist' },
  { view: 'tickets', label: words.board, icon: 'kanban' },
  { view: 'pullRequests', label: words.pullRequests, icon: 'merge' },
  { view: 'outputs', label: words.library, icon: 'files' },
  { view: 'infrastructure', label: words.infrastructure, icon: 'flow' },
  { view: 'scheduled', label: words.scheduledTasks, icon: 'schedule' },
] as const satisfies readonly ViewRow[]

const addable = ['tickets', 'pullRequests', 'outputs', 'scheduled'] as const
export type AddableView = (typeof addable)[number]

export const isAddableView = (view: string): view is AddableView => addable.some(known => known === view)

/** Which views have something to show. */
export type ViewContents = Readonly<Record<'board' | 'infrastructure' | 'pullRequests' | 'outputs', boolean>>

export const visibleProjectViews = (
  current: string,
  contents: ViewContents | undefined,
  added: readonly AddableView[],
) =>
  projectViewTable.filter(
    ({ view }) =>
      view === 'overview' ||
      view === current ||
      (isAddableView(view) && added.includes(view)) ||
      (contents && hasContent(view, contents)),
  )

/** What the person may add to the tabs. */
export const addableProjectViews = (contents: ViewContents | undefined, added: readonly AddableView[]) =>
  projectViewTable.flatMap(row =>
    contents && isAddableView(row.view) && !added.includes(row.view) && !hasContent(row.view, contents)
      ? [{ ...row, view: row.view }]
      : [],
  )

const hasContent = (view: ProjectView, { board, infrastructure, pullRequests, outputs }: ViewContents) =>
  ({ overview: true, tickets: board, infrastructure, pullRequests, outputs, scheduled: false })[view]

/** The added views as they are stored. Anything else that stands there is left out. */
export const parseAddedViews = (stored: string): readonly AddableView[] => stored.split(',').filter(isAddableView)
export const formatAddedViews = (added: readonly AddableView[]): string => added.join(',')
