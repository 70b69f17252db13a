import { hasFunction } from '../components/component-interface.ts'
import { componentRecord } from '../components/component-record.ts'
import { isOpen } from '../components/component-state.ts'
import { nameOf, type ShownComponent } from '../components/shown-component.ts'
import { otherItems } from './find-component.ts'
import { disabledItems } from '../components/component-items.ts'

/** What can be opened to show more: another tab, or a closed section. */
export type RevealStep = {
  readonly ref: string
  readonly item: { readonly value: unknown; readonly label: string }
  /** It takes the place of what is shown now. */
  readonly swaps: boolean
}

const NONE: ReadonlySet<string> = new Set()

/** What the components on the page could show besides what they show now. */
export const revealSteps = (shown: readonly ShownComponent[], leftOut = NONE): readonly RevealStep[] =>
  shown.flatMap((component): readonly RevealStep[] => {
    const { entry, instance, parts } = component
    if (!entry.declaration.agent?.reveals || leftOut.has(entry.ref)) return []
    const record = componentRecord(component)
    if (record.disabled) return []
    if (hasFunction(instance, 'setValue')) {
      const disabled = disabledItems(instance, parts)
      const swaps = !Array.isArray(record.value)
      const choosable = otherItems(record).filter(({ value }) => !disabled.has(value))
      return choosable.map(item => ({ ref: entry.ref, item, swaps }))
    }
    if (!hasFunction(instance, 'setOpen') || isOpen(instance)) return []
    return [{ ref: entry.ref, item: { value: true, label: nameOf(entry) }, swaps: false }]
  })
