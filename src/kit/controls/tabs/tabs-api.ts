import { elementKind, noteElementKind } from '../button/button-element.ts'
import { addToListKey } from '#kit/behaviours/batch-set.ts'
import { hasFocus } from '#kit/behaviours/focus-request.ts'
import { stepIndex } from '#kit/behaviours/list-steps.ts'
import { createRovingFocus } from '#kit/behaviours/roving-focus.ts'
import { arrowStep } from '#kit/behaviours/roving-keys.ts'
import type { RovingPart } from '#kit/behaviours/roving-options.ts'
import type { ComponentContext } from '#kit/core/declaring/declaration.ts'
import { opensElsewhere } from '#kit/core/input/page.ts'
import { type ChangeCause, isAgentSource } from '#kit/core/state/change-source.ts'
import { createChange } from '#kit/core/state/change.ts'
import { queueFlush } from '#kit/core/state/flush-queue.ts'
import { createListeners } from '#src/lib/listeners.ts'
import { createOwnSelection } from './own-selection.ts'
import { revealTab } from './reveal-tab.ts'
import { followSelection } from './follow-selection.ts'
import type { TabsOptions, TabsState } from './tabs.ts'

export type TabsContext = ComponentContext<TabsOptions, TabsState>
export type TabsApi = ReturnType<typeof createTabsApi>

export function createTabsApi(context: TabsContext) {
  const { store } = context
  const change = createChange(context)
  const tabsChanged = createListeners()
  /** Why a link is being clicked, when the keyboard does it. */
  let navigation: ChangeCause | undefined

  const selection = followSelection(context, () => queueFlush(reveal))
  const roving = createRovingFocus<'stop', RovingPart, TabsState>(context, {
    key: 'stop',
    remember: false,
    disabled: isDisabled,
    preferred: ({ key }) => own.shows(store.get(), key),
    claims: (state, tab) => own.claims(state, tab.key, isDisabled(tab)),
    move: (event, { from, items, rtl }) => {
      const step = arrowStep(event.key, store.get().orientation, rtl)
      if (step === undefined) return undefined
      const reachable = items.filter(item => item === from || isVisible(item.el))
      const index = stepIndex(reachable.indexOf(from), step, reachable.length, context.options().loop ?? true)
      return reachable[index]?.key
    },
    onItemsChange: () => {
      own.update(roving.items().map(({ key, part }) => ({ key, disabled: isDisabled(part) })))
      tabsChanged.tell()
    },
  })
  const own = createOwnSelection(context, value => change('value', value, { reason: 'item-removed' }))

  const tabOf = (key: string) => roving.items().find(item => item.key === key)
  const listElement = () => context.element('list')
  const selectedTab = () => context.element('tab', store.get().value ?? '')
  const reveal = () => {
    const list = listElement()
    const tab = selectedTab()
    if (list && tab) revealTab(list, tab)
  }

  const select = (value: string, { reason = 'imperative', event }: ChangeCause = {}): boolean => {
    const tab = tabOf(value)
    if (tab && isDisabled(tab.part)) return false
    return selection.by(isAgentSource() ? 'agent' : 'others', value, () => change('value', value, { reason, event }))
  }
  const press = (key: string, event: Event, element: HTMLElement) => {
    if (event instanceof MouseEvent && opensElsewhere(event, element)) return
    if (!hasFocus(element)) element.focus({ preventScroll: true })
    select(key, navigation ?? { reason: 'item-press', event })
  }

  const pressByKey = (event: KeyboardEvent, element: HTMLElement, key: string) => {
    const kind = elementKind(element)
    if (kind === 'button' || (kind === 'link' && event.key === 'Enter')) return
    event.preventDefault()
    if (kind === 'link') element.click()
    else select(key, { reason: 'item-press', event })
  }
  const activate = (key: string, event: KeyboardEvent) => {
    const tab = tabOf(key)
    if (!tab || isDisabled(tab.part)) return
    const cause = { reason: 'list-navigation', event } as const
    if (elementKind(tab.el) !== 'link') return void select(key, cause)
    navigation = cause
    try {
      tab.el.click()
    } finally {
      navigation = undefined
    }
  }
  const onKeyDown = (event: KeyboardEvent) => {
    const tab = roving.items().find(({ el }) => el === event.target)
    if (!tab || event.altKey || event.ctrlKey || event.metaKey || event.shiftKey) return
    if (event.key === 'Enter' || event.key === ' ') return pressByKey(event, tab.el, tab.key)
    const move = roving.keydown(event, tab.el)
    const isManual = context.options().activation === 'manual'
    if (move && move.key !== move.from && !isManual) activate(move.key, event)
  }

  return {
    getValue: () => store.get().value,
    /** False when the tab is disabled, or the page refuses. */
    setValue: select,
    select,
    /** Focuses the tab that the Tab key would reach. */
    focus: () => roving.focus(),
    internal: {
      roving,
      shows: own.shows,
      hasChanged: selection.hasChanged,
      listElement,
      selectedTab,
      onKeyDown,
      press,
      onTabsChange: (listener: () => void) => tabsChanged.add(listener),
      bindTab: (element: HTMLElement, tab: RovingPart) => {
        noteElementKind(store, tab.key, element)
        selection.arrived(tab.key, element)
        return roving.bind(element, tab)
      },
      registerPanel: (key: string) => {
        const remove = addToListKey(store, 'panels', key)
        return () => {
          remove()
          selection.finishExit(key)
        }
      },
      finishExit: selection.finishExit,
    },
  }
}

const isDisabled = ({ props }: RovingPart) => props.disabled === true

const isVisible = (element: Element) =>
  !element.closest('[inert]') && element.checkVisibility({ visibilityProperty: true })
