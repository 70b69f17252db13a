import { Button } from '#design/button/button.tsx'
import { LinkButton } from '#design/button/link-button.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { SmallBadge } from '#design/indicators/badge.tsx'
import { Item, MwItemActions, MwItemContent, MwItemDescription, MwItemMedia, MwItemTitle } from '#design/items/item.tsx'
import { LineSlot } from '#design/layout/line-slot.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { MwDialogBody, MwDialogFooter } from '#design/overlays/dialog-parts.tsx'
import { Note, Text } from '#design/type/text.tsx'
import { FormError } from '#src/forms/form-notes.tsx'
import { webLink } from '#src/lib/outside-link.ts'
import { brandTile } from '../brands/brand-tile.ts'
import { ConnectorIcon } from '../brands/connector-icon.tsx'
import type { ConnectorRowData, DirectoryListing } from '../connector-source.ts'
import { hostOf } from '../list/connector-status-line.ts'
import { ListingAction } from './listing-action.tsx'
import type { ConnectorAddingState } from './use-connector-adding.ts'

type DirectoryListingPageProps = {
  readonly listing: DirectoryListing
  readonly adding: ConnectorAddingState
  readonly taken: readonly ConnectorRowData[]
  readonly onBack: () => void
}

/** All about one service of the directory. The dialog around it has the service's colours. */
export function DirectoryListingPage({ listing, adding, taken, onBack }: DirectoryListingPageProps) {
  const { title, description, url, icon, reviewed } = listing
  const website = webLink(listing.website)
  return (
    <>
      <MwDialogBody>
        <Item variant="outline" className={brandTile(url)}>
          <MwItemMedia>
            <ConnectorIcon url={url} name={title} icon={icon} size="lg" />
          </MwItemMedia>
          <MwItemContent>
            <MwItemTitle>
              {title}
              <SmallBadge variant="outline">{reviewed ? 'Reviewed' : 'From the registry'}</SmallBadge>
            </MwItemTitle>
            <MwItemDescription wrap>{description || hostOf(url)}</MwItemDescription>
          </MwItemContent>
          <MwItemActions stack>
            <ListingAction listing={listing} adding={adding} taken={taken}>
              Add to this server
            </ListingAction>
          </MwItemActions>
        </Item>
        <MwRow gap={2} wrap={false} align="start">
          <LineSlot>
            <MwIcon name="lock" size="small" />
          </LineSlot>
          <MwStack gap={1}>
            <Text as="p">
              Threads in every project in this server get it, and a thread can switch it off for itself.
            </Text>
            <Note>You see its tools, sorted into reads and changes, once it connects.</Note>
          </MwStack>
        </MwRow>
        <MwStack gap={1} align="start">
          {website && (
            <LinkButton render={<a href={website} target="_blank" rel="noopener noreferrer" />}>
              {hostOf(website)}
            </LinkButton>
          )}
          <Text variant="code">{url}</Text>
        </MwStack>
        <FormError>{adding.error}</FormError>
      </MwDialogBody>
      <MwDialogFooter justify="between">
        <Button variant="ghost" onClick={onBack}>
          <MwIcon name="arrowLeft" />
          Connectors
        </Button>
      </MwDialogFooter>
    </>
  )
}
