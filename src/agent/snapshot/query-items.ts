import { hasFunction } from '../components/component-interface.ts'
import { type AgentItem, componentItems, pageItems } from '../components/component-items.ts'
import { type AgentRecord, componentRecord } from '../components/component-record.ts'
import { isOpen } from '../components/component-state.ts'
import type { ShownComponent } from '../components/shown-component.ts'
import { folded } from '../finding/words.ts'

const MAX_ITEMS = 50

/** The component's record with the items that hold the text, fifty at a time. */
export function recordWithItems(component: ShownComponent, text?: string, from = 0): AgentRecord {
  const { entry, instance } = component
  const { more: _more, items: _items, ...record } = componentRecord(component)
  const found = itemsWith(component, text)
  const rest = found.length - from - MAX_ITEMS
  const isUnread = allItems(component).length === 0 && !isOpen(instance) && hasFunction(instance, 'setOpen')
  const note = `Its items show while it's open. act's setValue takes an item's label and opens ${entry.ref} to find it.`
  return {
    ...record,
    ref: entry.ref,
    component: entry.component,
    actions: record.actions as readonly string[],
    items: found.slice(from, from + MAX_ITEMS),
    ...(rest > 0 && { more: rest }),
    ...(isUnread && hasFunction(instance, 'setValue') && { note }),
  }
}

/** The items with the text anywhere in their label or value. */
export function itemsWith(component: ShownComponent, text = ''): readonly AgentItem[] {
  const sought = folded(text)
  return allItems(component).filter(item => [item.label, item.value].some(each => folded(each).includes(sought)))
}

const allItems = ({ instance, parts }: ShownComponent): readonly AgentItem[] =>
  (componentItems(instance) ?? pageItems(parts)).map(({ value, label }) => ({ value, label }))
