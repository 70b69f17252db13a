import * as stylex from '@stylexjs/stylex'
import { OutlineButton } from '#design/button/button.tsx'
import { LinkButton } from '#design/button/link-button.tsx'
import { SmallBadge } from '#design/indicators/badge.tsx'
import { MwItemGroup } from '#design/items/item-list.tsx'
import { Item, MwItemActions, MwItemContent, MwItemDescription, MwItemMedia, MwItemTitle } from '#design/items/item.tsx'
import { MwStack } from '#design/layout/stacks.tsx'
import { MwDialogBody, MwDialogFooter } from '#design/overlays/dialog-parts.tsx'
import { LoadingLine } from '#design/states/loading-line.tsx'
import { colorTokens } from '#design/tokens/tokens.stylex.ts'
import { MutedText } from '#design/type/text.tsx'
import { FormError, FormHint } from '#src/forms/form-notes.tsx'
import { SearchBox } from '#src/forms/search-box.tsx'
import { brandTile } from '../brands/brand-tile.ts'
import { connectorBrandStyle } from '../brands/connector-brands.ts'
import { ConnectorIcon } from '../brands/connector-icon.tsx'
import type { ConnectorRowData, DirectoryListing } from '../connector-source.ts'
import { hostOf } from '../list/connector-status-line.ts'
import { focusFirstField } from './focus-first-field.ts'
import { ListingAction } from './listing-action.tsx'
import type { ConnectorAddingState } from './use-connector-adding.ts'
import type { DirectorySearchState } from './use-directory-search.ts'

type DirectorySearchProps = {
  readonly search: DirectorySearchState
  readonly adding: ConnectorAddingState
  readonly taken: readonly ConnectorRowData[]
  readonly onOpen: (listing: DirectoryListing) => void
  readonly onCustom: () => void
}

export function DirectorySearch({ search, adding, taken, onOpen, onCustom }: DirectorySearchProps) {
  const { query, change } = search
  return (
    <>
      <div ref={focusFirstField}>
        <SearchBox label="Search connectors" maxLength={100} value={query} onValueChange={change} />
      </div>
      <MwDialogBody>
        <Found {...{ search, adding, taken, onOpen }} />
        <FormError>{adding.error}</FormError>
      </MwDialogBody>
      <MwDialogFooter justify="between">
        <MwStack grow>
          <FormHint>
            Search also looks in registry.modelcontextprotocol.io. “Reviewed” means we tried it. It isn’t a security
            audit.
          </FormHint>
        </MwStack>
        <OutlineButton onClick={onCustom}>Add a custom one</OutlineButton>
      </MwDialogFooter>
    </>
  )
}

function Found({ search, ...rest }: Omit<DirectorySearchProps, 'onCustom'>) {
  const { query, results, error } = search
  if (!results) return <LoadingLine>Searching…</LoadingLine>
  if (error) return <FormError>{error}</FormError>
  if (results.length === 0)
    return <MutedText>{`Nothing found for “${query}”. Try another word, or add it by its link.`}</MutedText>
  return (
    <MwItemGroup aria-label="Directory">
      {results.map(listing => (
        <ListingTile key={listing.id} listing={listing} {...rest} />
      ))}
    </MwItemGroup>
  )
}

type ListingTileProps = Omit<DirectorySearchProps, 'onCustom' | 'search'> & { readonly listing: DirectoryListing }

function ListingTile({ listing, adding, taken, onOpen }: ListingTileProps) {
  const { title, description, url, icon, reviewed } = listing
  return (
    <Item style={connectorBrandStyle(url)} className={brandTile(url)}>
      <MwItemMedia>
        <ConnectorIcon url={url} name={title} icon={icon} />
      </MwItemMedia>
      <MwItemContent>
        <MwItemTitle>
          <LinkButton {...stylex.props(styles.title)} aria-label={`About ${title}`} onClick={() => onOpen(listing)}>
            {title}
          </LinkButton>
          {reviewed && <SmallBadge variant="outline">Reviewed</SmallBadge>}
        </MwItemTitle>
        <MwItemDescription title={description}>{description || hostOf(url)}</MwItemDescription>
      </MwItemContent>
      <MwItemActions>
        <ListingAction listing={listing} adding={adding} taken={taken} variant="outline" size="small">
          Add
        </ListingAction>
      </MwItemActions>
    </Item>
  )
}

const styles = stylex.create({ title: { '--mw-link-color': colorTokens.textDefault } })
