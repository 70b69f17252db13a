import type { ComponentType, ReactNode } from 'react'
import { isGroup, isSeparator, type ListData, type ListItem } from '#kit/behaviours/list-data.ts'

type Children = { readonly children?: ReactNode }
type ItemProps = Children & Partial<ListItem>
export type ListParts = {
  readonly Item: ComponentType<ItemProps>
  readonly Group: ComponentType<Children>
  readonly GroupLabel: ComponentType<Children>
  readonly Separator: ComponentType<object>
}
type Setup = { readonly items: ListData; readonly parts: ListParts; readonly keyOf: (value: unknown) => string }

/** A data list, drawn with the parts of a list component. */
export function renderItems({ items, parts, keyOf }: Setup): ReactNode {
  const { Item, Group, GroupLabel, Separator } = parts
  const renderItem = (item: string | ListItem) => {
    if (typeof item === 'string') {
      return (
        <Item key={item} value={item}>
          {item}
        </Item>
      )
    }
    const { value, label, disabled, keywords } = item
    return (
      <Item key={keyOf(value)} value={value} label={label} disabled={disabled} {...(keywords && { keywords })}>
        {label}
      </Item>
    )
  }
  return items.map((entry, index) => {
    if (isSeparator(entry)) return <Separator key={`separator-${index}`} />
    if (!isGroup(entry)) return renderItem(entry)
    return (
      <Group key={`group-${entry.label ?? index}`}>
        {entry.label !== undefined && <GroupLabel>{entry.label}</GroupLabel>}
        {entry.items.map(renderItem)}
      </Group>
    )
  })
}
