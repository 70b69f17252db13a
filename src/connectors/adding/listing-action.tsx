import type { ButtonProps } from '#design/button/button.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { MwRow } from '#design/layout/stacks.tsx'
import { Text } from '#design/type/text.tsx'
import { BrandButton } from '../brands/brand-button.tsx'
import type { ConnectorRowData, DirectoryListing } from '../connector-source.ts'
import { uniqueConnectorName } from './check-connector.ts'
import type { ConnectorAddingState } from './use-connector-adding.ts'

type ListingActionProps = Pick<ButtonProps, 'variant' | 'size'> & {
  readonly listing: DirectoryListing
  readonly adding: ConnectorAddingState
  readonly taken: readonly ConnectorRowData[]
  readonly children: string
}

/** Adds a service with one press, unless it is there. */
export function ListingAction({ listing, adding, taken, children, ...look }: ListingActionProps) {
  const { title, url } = listing
  const { pending, add } = adding
  if (taken.some(row => row.url === url))
    return (
      <MwRow gap={1}>
        <MwIcon name="check" size="small" />
        <Text variant="metadata">Added</Text>
      </MwRow>
    )
  return (
    <BrandButton
      {...look}
      url={url}
      type="button"
      aria-label={`Add ${title}`}
      data-agent-confirm="Connects an outside server to everybody here"
      disabled={pending !== ''}
      onClick={() => void add({ name: uniqueConnectorName(title, taken), url })}
    >
      {pending === url ? 'Adding…' : children}
    </BrandButton>
  )
}
