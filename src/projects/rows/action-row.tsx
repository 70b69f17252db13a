import type { ComponentProps, ReactNode } from 'react'
import { Item, MwItemActions, MwItemContent, MwItemDescription, MwItemTitle } from '#design/items/item.tsx'

type ActionRowProps = Pick<ComponentProps<typeof Item>, 'className' | 'style'> & {
  readonly title: ReactNode
  readonly description?: ReactNode
  readonly action?: ReactNode
  readonly active?: boolean
}

/** Says what something is, and what can be done about it. */
export const ActionRow = ({ title, description, action, active = false, ...rest }: ActionRowProps) => (
  <Item {...rest} flush data-active={active ? '' : undefined}>
    <MwItemContent>
      <MwItemTitle wrap>{title}</MwItemTitle>
      {description && <MwItemDescription wrap>{description}</MwItemDescription>}
    </MwItemContent>
    {action && <MwItemActions stack>{action}</MwItemActions>}
  </Item>
)
