import { arrowStep, caretConsumesKey } from '#kit/behaviours/roving-keys.ts'
import type { ComponentContext } from '#kit/core/declaring/declaration.ts'
import { isRtl } from '#kit/core/input/page.ts'
import { type AttrView, onPartProps, type Part } from '#kit/core/parts/part.ts'
import { isTextField } from '#kit/text-entry/text-control.ts'
import { createRovingScope, type ScopeItem } from '../toggle/roving-scope.ts'
import { guardDisabled } from './guard-disabled.ts'
import type { ToolbarOptions, ToolbarState } from './toolbar.ts'

export type ToolbarApi = ReturnType<typeof createToolbarApi>
type ItemProps = {
  readonly disabled?: boolean
  readonly focusableWhenDisabled?: boolean
  /** A group around the item is disabled. */
  readonly groupDisabled?: boolean
}
export type ToolbarItemView = AttrView<ItemProps, ToolbarApi>

export const isBlocked = ({ disabled, formDisabled }: ToolbarState) => disabled || formDisabled

export const isItemDisabled = (state: ToolbarState, { disabled, groupDisabled }: ItemProps): boolean =>
  disabled || groupDisabled || isBlocked(state)

export const isItemFocusable = (state: ToolbarState, props: ItemProps): boolean =>
  props.focusableWhenDisabled !== false || !isItemDisabled(state, props)

export function createToolbarApi(context: ComponentContext<ToolbarOptions, ToolbarState>) {
  const { store } = context
  /** Elements that are toggles as well: these take their place in the toolbar themselves. */
  const toggles = new Set<Element>()
  /** By element, what brings the place of a part in step with that. */
  const places = new Map<Element, () => void>()

  const keydown = (event: KeyboardEvent, element: HTMLElement) => {
    if (event.shiftKey || needsKey(element, event.key)) return
    const move = roving.keydown(event, element)
    const target = roving.items().find(({ key }) => key === move?.key)?.el
    if (!target || target === element) return
    const step = arrowStep(event.key, store.get().orientation, isRtl(element))
    placeCaret(target, step === 1 || step === 'last')
  }
  const { roving, scope } = createRovingScope<ToolbarState>(context, {
    loop: () => context.options().loop ?? true,
    isDisabled: isBlocked,
    keydown,
    onJoin: element => {
      toggles.add(element)
      places.get(element)?.()
      return () => {
        toggles.delete(element)
        places.get(element)?.()
      }
    },
  })
  const itemOf = (key: string, props: () => ItemProps): ScopeItem => ({
    key,
    props: {
      disabled: () => isItemDisabled(store.get(), props()),
      focusable: () => isItemFocusable(store.get(), props()),
    },
  })

  /** Gives a part its place among the items. */
  const join = (element: HTMLElement, part: Part<ItemProps, unknown, ToolbarState>) => {
    const item = itemOf(part.key, () => part.props)
    let leave: (() => void) | undefined
    const place = () => {
      if (toggles.has(element)) {
        leave?.()
        leave = undefined
      } else leave ??= roving.bind(element, item)
    }
    places.set(element, place)
    place()
    const ends = [
      onPartProps(part, scope.queueCheck),
      guardDisabled(element, item.props.disabled, event => {
        keydown(event, element)
        return needsKey(element, event.key)
      }),
    ]
    return () => {
      places.delete(element)
      leave?.()
      ends.forEach(end => end())
    }
  }

  return {
    /** Focuses the item that the Tab key would reach. */
    focus: () => roving.focus(),
    internal: {
      scope,
      join,
      isStop: (key: string, props: ItemProps) => {
        const { stop } = store.get()
        return stop === null ? scope.claim(itemOf(key, () => props)) : stop === key
      },
    },
  }
}

const needsKey = (element: HTMLElement, key: string) => isTextField(element) && caretConsumesKey(key, element)

/** The caret stands where the keys came from, so that they can go on through the text. */
function placeCaret(element: HTMLElement, isForward: boolean) {
  if (!isTextField(element) || element.selectionStart === null) return
  const caret = isForward ? element.value.length : 0
  element.setSelectionRange(caret, caret)
}
