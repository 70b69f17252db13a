import type { ComponentProps, ReactNode } from 'react'
import { Item, ItemText, MwItemActions } from '#design/items/item.tsx'

type ActionRowProps = Pick<ComponentProps<typeof Item>, 'className' | 'style'> & {
  readonly title: ReactNode
  readonly description?: ReactNode
  readonly action?: ReactNode
  readonly active?: boolean
}

/** Says what something is, and what can be done about it. */
export const ActionRow = ({ title, description, action, active = false, ...rest }: ActionRowProps) => (
  <Item {...rest} flush data-active={active ? '' : undefined}>
    <ItemText title={title} wrap>
      {description}
    </ItemText>
    {action && <MwItemActions stack>{action}</MwItemActions>}
  </Item>
)
