import type { ReactNode } from 'react'
import type { ComponentProps } from 'react'
import { MwIcon, type IconName } from '../icons/icon.tsx'
import {
  Empty,
  MwEmptyActions,
  MwEmptyDescription,
  MwEmptyHeader,
  MwEmptyMedia,
  MwEmptyTitle,
} from '../notices/empty.tsx'

type EmptyStateProps = Pick<ComponentProps<'div'>, 'role' | 'className' | 'style'> & {
  readonly icon: IconName
  readonly title: ReactNode
  readonly description?: ReactNode
  /** What the person can do about it. */
  readonly action?: ReactNode
}

/** A list or a screen without content. */
export const EmptyState = ({ icon, title, description, action, ...rest }: EmptyStateProps) => (
  <Empty {...rest}>
    <MwEmptyHeader>
      <MwEmptyMedia>
        <MwIcon name={icon} size="large" />
      </MwEmptyMedia>
      <MwEmptyTitle>{title}</MwEmptyTitle>
      {description && <MwEmptyDescription>{description}</MwEmptyDescription>}
    </MwEmptyHeader>
    {action && <MwEmptyActions>{action}</MwEmptyActions>}
  </Empty>
)
