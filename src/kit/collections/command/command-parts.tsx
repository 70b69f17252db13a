import { type ComponentProps, memo, type ReactNode, useId } from 'react'
import { bindParts } from '#kit/core/react/bind-parts.ts'
import {
  enclosingPartProps as useEnclosingPartProps,
  requireHandle as useRequiredHandle,
} from '#kit/core/parts/part-scope.ts'
import { DefaultContent, useContentRegistration } from '../list-parts/default-content.tsx'
import { renderItems } from '../list-parts/render-items.tsx'
import { whileEmpty } from '../list-parts/while-empty.ts'
import { command } from './command.ts'

const parts = bindParts(command, {
  root: 'div',
  input: 'input',
  list: 'div',
  item: 'div',
  'item-text': 'span',
  'item-icon': 'span',
  group: 'div',
  'group-label': 'div',
  separator: 'div',
  empty: 'div',
  status: 'div',
  page: 'div',
  shortcut: 'span',
})
export const {
  Input: CommandInput,
  ItemIcon: CommandItemIcon,
  Group: CommandGroup,
  GroupLabel: CommandGroupLabel,
  Separator: CommandSeparator,
  Status: CommandStatus,
  Page: CommandPage,
  Shortcut: CommandShortcut,
} = parts

export type CommandRootProps = ComponentProps<typeof parts.Root>

/** Holds the search field and the list; the list of its `items` is added unless the page has one. */
export function CommandRoot({ children, ...props }: CommandRootProps) {
  const withList = (content: ReactNode) => (
    <DefaultContent fallback={props.items && <CommandList />}>{content}</DefaultContent>
  )
  return (
    <parts.Root {...props}>
      {typeof children === 'function' ? state => withList(children(state)) : withList(children)}
    </parts.Root>
  )
}

/** The list of its children, or of the items that the query leaves of the open page. */
export function CommandList({ children, ...props }: ComponentProps<typeof parts.List>) {
  useContentRegistration()
  return (
    <parts.List {...props}>
      {children ?? (({ items }) => renderItems({ items, parts: dataParts, keyOf: String }))}
    </parts.List>
  )
}

/** Something to do. */
export function CommandItem(props: ComponentProps<typeof parts.Item>) {
  const ownId = useId()
  return <parts.Item {...props} value={props.value ?? ownId} />
}

const DataItem = memo((props: ComponentProps<typeof parts.Item>) => {
  const { api } = useRequiredHandle(command)
  const shortcut = api.internal.dataItem(String(props.value))?.item.shortcut
  return <parts.Item {...props} shortcut={shortcut} data />
})
const { Group, GroupLabel, Separator } = parts
const dataParts = { Item: DataItem, Group, GroupLabel, Separator }

/** The text of an item, with what the query matches in it marked. */
export function CommandItemText(props: ComponentProps<typeof parts.ItemText>) {
  const item = useEnclosingPartProps(command, 'item')
  const text = [props.text, item?.label, item?.value].find(given => typeof given === 'string')
  return <parts.ItemText {...props} text={text} write={!props.children} />
}

/** Shows its children while nothing is listed. */
export const CommandEmpty = ({ children, ...props }: ComponentProps<typeof parts.Empty>) => (
  <parts.Empty {...props}>{whileEmpty(children)}</parts.Empty>
)
