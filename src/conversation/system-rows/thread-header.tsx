import * as stylex from '@stylexjs/stylex'
import type { ReactNode } from 'react'
import { MwIcon } from '#design/icons/icon.tsx'
import { Item, MwItemContent, MwItemDescription, MwItemMedia } from '#design/items/item.tsx'
import { MwHeading } from '#design/type/heading.tsx'
import { spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { Note } from '#design/type/text.tsx'

type ThreadHeaderProps = {
  readonly name: string
  readonly archived?: boolean
  /** The message that the thread began with. */
  readonly children?: ReactNode
}

/** Stands above the first reply of a thread. */
export const ThreadHeader = ({ name, archived = false, children }: ThreadHeaderProps) => (
  <div {...stylex.props(styles.head)}>
    <Item variant="outline">
      <MwItemMedia variant="icon">
        <MwIcon name="thread" />
      </MwItemMedia>
      <MwItemContent>
        <MwHeading title={name}>{name}</MwHeading>
        {archived && <MwItemDescription>Archived. Sending a message brings it back.</MwItemDescription>}
      </MwItemContent>
    </Item>
    {children ?? <Note>The message this thread started from was deleted.</Note>}
  </div>
)

const styles = stylex.create({
  head: { display: 'flex', flexDirection: 'column', gap: spaceTokens.size3, paddingInline: spaceTokens.size4 },
})
