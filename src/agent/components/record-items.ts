import { hasFunction } from './component-interface.ts'
import { type AgentItem, componentItems, pageItems } from './component-items.ts'
import type { ShownComponent } from './shown-component.ts'

type RecordItems = { readonly items?: readonly AgentItem[]; readonly more?: number }

const MAX_ITEMS = 10

/** The items to choose from; of data lists that are long, only how many there are. */
export function recordItems({ entry, instance, parts }: ShownComponent): RecordItems {
  if (!hasFunction(instance, 'setValue') && !entry.declaration.agent?.items) return {}
  const data = componentItems(instance)
  const labels = new Map(data?.map(({ value, label }) => [value, label]))
  const shown = hasFunction(instance, 'setOpen') ? [] : pageItems(parts)
  if (shown.length > 0) {
    const labelOf = ({ value, label }: AgentItem) => {
      const given = labels.get(value)
      return given && given !== value ? given : label
    }
    return { items: shown.map(item => ({ value: item.value, label: labelOf(item) })) }
  }
  if (!data || data.length === 0) return {}
  return data.length > MAX_ITEMS ? { more: data.length } : { items: data.map(({ value, label }) => ({ value, label })) }
}
