import { hasFunction, offeredActions } from './component-interface.ts'
import type { AgentItem } from './component-items.ts'
import { isOpen } from './component-state.ts'
import { confirmText } from './confirm-text.ts'
import { isComponentDisabled } from './disabled.ts'
import { findLabel } from './find-label.ts'
import { findRow, rowText } from './find-place.ts'
import { buttonText, componentButtons, pressableRoot, severalTriggers } from './page-buttons.ts'
import { readPage } from './read-page.ts'
import { recordItems } from './record-items.ts'
import { recordTexts } from './record-texts.ts'
import { type Fields, isEmpty, recordValues } from './record-values.ts'
import type { ShownComponent, ShownPart } from './shown-component.ts'

/** What agents read of one component. */
export type AgentRecord = {
  readonly ref: string
  /** Its kind, such as "select". */
  readonly component: string
  readonly actions: readonly string[]
  readonly label?: string
  /** What else the list or table row says that it stands in. */
  readonly row?: string
  readonly items?: readonly AgentItem[]
  /** How many items there are, when they are too many to be listed. */
  readonly more?: number
  readonly text?: readonly string[]
  /** What a person must agree to before a change. */
  readonly confirm?: string
  readonly buttons?: readonly string[]
  readonly disabled?: boolean
  readonly section?: string
  readonly offPage?: boolean
  /** The component's state, such as "value" and "open". */
  readonly [key: string]: unknown
}

export const componentRecord = (component: ShownComponent): AgentRecord =>
  readPage(() => {
    const { entry, instance, parts } = component
    const row = findRow(parts)
    const values = recordValues(component)
    const buttons = offersButtons(component) ? componentButtons(component) : []
    const triggers = isOpen(instance) ? [] : severalTriggers(parts)
    const isDisabled = isComponentDisabled(component)
    return {
      ref: entry.ref,
      component: entry.component,
      actions: isDisabled ? [] : actionsOf(component, buttons.length > 0),
      ...filled('label', findLabel(instance, parts)),
      ...filled('row', row && rowText(row, parts)),
      ...values,
      ...recordItems(component),
      ...(!values.placeholder && isEmpty(values.value) && filled('placeholder', fieldPlaceholder(parts))),
      ...filled('text', recordTexts(component)),
      ...filled('confirm', confirmText(ownElements(parts))),
      ...filled('buttons', (triggers.length > 0 ? triggers : buttons).map(buttonText)),
      ...(isDisabled && { disabled: true }),
    }
  })

const filled = (name: string, value: string | readonly unknown[] | undefined): Fields =>
  value && value.length > 0 ? { [name]: value } : {}

/** Closed components have none to offer, but for those that stand beside what the component shows. */
function offersButtons({ entry, instance, parts }: ShownComponent): boolean {
  const isToast = entry.component === 'toast'
  return isOpen(instance) || parts.some(({ slot }) => slot === 'button' || (isToast && /^(?:action|close)$/.test(slot)))
}

function actionsOf({ instance, parts }: ShownComponent, hasButtons: boolean): readonly string[] {
  const actions = offeredActions(instance)
  const opensOnly = hasFunction(instance, 'setOpen') && !hasFunction(instance, 'setValue')
  const isButton = actions.length === 0 && pressableRoot(parts) !== undefined
  return hasButtons || opensOnly || isButton ? [...actions, 'press'] : actions
}

function fieldPlaceholder(parts: readonly ShownPart[]): string | undefined {
  const field = parts.find(
    ({ slot, el }) => slot !== 'segment' && slot !== 'form-input' && el.matches('input, textarea'),
  )
  return field?.el.getAttribute('placeholder') ?? undefined
}

/** The elements that stand for the component itself, not for one of several things in it. */
export function ownElements(parts: readonly ShownPart[]): readonly HTMLElement[] {
  const isAlone = (part: ShownPart) =>
    part.props.value === undefined &&
    !parts.some(other => other !== part && (other.slot === part.slot || other.key === part.key))
  return parts.filter(part => part.key === '' || isAlone(part)).map(({ el }) => el)
}
