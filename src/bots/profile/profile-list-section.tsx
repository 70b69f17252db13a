import type { ReactNode } from 'react'
import { Disclosure, MwDisclosurePanel, MwDisclosureTrigger } from '#design/layout/disclosure.tsx'
import { LoadingLine } from '#design/states/loading-line.tsx'
import { Note } from '#design/type/text.tsx'

type ProfileListSectionProps<Item> = {
  readonly label: string
  /** Nothing while they are read. */
  readonly items: readonly Item[] | undefined
  /** What to say when there are none. */
  readonly empty: string
  readonly onOpen?: () => unknown
  readonly children: (items: readonly Item[]) => ReactNode
  readonly after?: ReactNode
}

/** A list that opens on a press. */
export const ProfileListSection = <Item,>(props: ProfileListSectionProps<Item>) => {
  const { label, items, empty, onOpen, children, after } = props
  return (
    <Disclosure onOpenChange={open => open && onOpen?.()}>
      <MwDisclosureTrigger>{label}</MwDisclosureTrigger>
      <MwDisclosurePanel>
        {items === undefined ? <LoadingLine /> : items.length === 0 ? <Note>{empty}</Note> : children(items)}
        {after}
      </MwDisclosurePanel>
    </Disclosure>
  )
}
