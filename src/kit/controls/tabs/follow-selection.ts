import { deriveFromState } from '#kit/core/declaring/derive.ts'
import { activationDirection } from './item-geometry.ts'
import type { TabsContext } from './tabs-api.ts'
import type { TabsState } from './tabs.ts'

/** Keeps what goes with the selected tab: the way to it, and which panels leave or stay behind it. */
export function followSelection(context: TabsContext, onChange: () => void) {
  const { store } = context
  let selected = store.get().value
  let hasChanged = false
  /** The value that an agent asked for last, and whether it is the selected one. */
  let askedByAgent: string | undefined
  let isAgentsDoing = false
  /** Where the selected tab was, while the next one isn't there yet. */
  let origin: DOMRect | undefined

  const boxOf = (key: string | null) =>
    key === null ? undefined : context.element('tab', key)?.getBoundingClientRect()
  const isVertical = () => store.get().orientation === 'vertical'

  deriveFromState(context, ['direction', 'exiting', 'kept'], ({ value, exiting, kept, panels }: TabsState) => {
    if (value === selected) return undefined
    const left = selected
    const isLeaving = left !== null && panels.includes(left)
    // The person finds the panel as they left it, when the agent has only looked something up elsewhere.
    const isKept = left !== null && value === askedByAgent && (!isAgentsDoing || kept.includes(left))
    return {
      direction: activationDirection(boxOf(left), boxOf(value), isVertical()),
      exiting: [...exiting.filter(key => key !== value && key !== left), ...(isLeaving ? [left] : [])],
      kept: [...kept.filter(key => key !== left), ...(isKept ? [left] : [])],
    }
  })
  store.subscribe(() => {
    const { value } = store.get()
    if (value === selected) return
    origin = boxOf(value) ? undefined : boxOf(selected)
    hasChanged ||= selected !== null
    isAgentsDoing = value === askedByAgent
    selected = value
    onChange()
  })

  return {
    hasChanged: () => hasChanged,
    /** Runs a change that an agent or somebody else asks for. */
    by: (who: 'agent' | 'others', value: string, run: () => boolean): boolean => {
      const previous = askedByAgent
      askedByAgent = who === 'agent' ? value : undefined
      const isAccepted = run()
      if (!isAccepted) askedByAgent = previous
      return isAccepted
    },
    /** A tab came into the page. */
    arrived: (key: string, element: HTMLElement) => {
      if (key !== store.get().value) return
      if (origin) store.set({ direction: activationDirection(origin, element.getBoundingClientRect(), isVertical()) })
      origin = undefined
      onChange()
    },
    finishExit: (key: string) => store.set({ exiting: store.get().exiting.filter(other => other !== key) }),
  }
}
