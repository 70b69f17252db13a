import type { ComponentContext } from '#kit/core/declaring/declaration.ts'
import type { Part, PartProps } from '#kit/core/parts/part.ts'
import type { PlacementOptions } from '../placement/placement-options.ts'
import type { InitialFocusChoice } from './press-trigger.ts'
import type { FinalFocus } from './focus/return-focus.ts'

/** What the page may give the content of any popup. */
export type PopupContentProps = PlacementOptions & {
  /** What the popup is placed at: an element, or a selector. */
  readonly anchor?: string | HTMLElement | null
  readonly initialFocus?: InitialFocusChoice
  readonly finalFocus?: FinalFocus
  /** The content stays in place, neither above the page nor beside an anchor. */
  readonly inline?: boolean
  /** The content stays in the document while the popup is closed. */
  readonly keepMounted?: boolean
  /** Where the content is rendered. */
  readonly container?: HTMLElement | null
}

type PartsContext = Pick<ComponentContext, 'parts' | 'element' | 'props'>

/** The triggers and contents of a popup component. */
export class PopupParts {
  readonly #context: PartsContext
  readonly #triggerSlot: string
  readonly #contentSlot: string

  constructor(context: PartsContext, triggerSlot: string, contentSlot: string) {
    this.#context = context
    this.#triggerSlot = triggerSlot
    this.#contentSlot = contentSlot
  }

  get triggers(): readonly Part[] {
    return this.#inSlot(this.#triggerSlot)
  }

  /** The element of a trigger that is in the document; without a key, of the first one. */
  triggerElement(key?: string): HTMLElement | undefined {
    return this.#context.element(this.#triggerSlot, key)
  }

  triggerProps(key: string): PartProps {
    return this.#context.props(this.#triggerSlot, key)
  }

  /** The element of a part that the component has once. */
  element(slot: string): HTMLElement | undefined {
    return this.#context.element(slot)
  }

  /** Whether the node lies in a trigger that can be used. */
  isInTrigger(node: EventTarget | null): boolean {
    return node instanceof Node && this.triggers.some(({ el, props }) => !props.disabled && el?.contains(node))
  }

  /** The properties of one content, or of the one that is in the document. */
  contentProps(key?: string): PopupContentProps {
    const part = this.#inSlot(this.#contentSlot).find(({ el, key: own }) =>
      key === undefined ? el?.isConnected : own === key,
    )
    // The slots of all contents declare them like this.
    return (part?.props ?? {}) as PopupContentProps
  }

  #inSlot(slot: string) {
    return this.#context.parts().filter(part => part.slot === slot)
  }
}
