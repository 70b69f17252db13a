import { MwButtonSpinner } from '#design/button/button-spinner.tsx'
import { Button } from '#design/button/button.tsx'
import { InputGroup, MwInputGroupAddon, MwInputGroupInput } from '#design/fields/input-group.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { MwItemGroup } from '#design/items/item-list.tsx'
import { Item, MwItemActions, MwItemContent, MwItemDescription, MwItemMedia, MwItemTitle } from '#design/items/item.tsx'
import { MwStack } from '#design/layout/stacks.tsx'
import { Note, PageTitle } from '#design/type/text.tsx'
import { ServerTile } from '#src/places/servers/server-tile.tsx'
import { countsLine, type PublicServer } from './public-server.ts'

type FindServersListProps = {
  /** Nothing while they are read. */
  readonly servers: readonly PublicServer[] | undefined
  /** There are more than these. */
  readonly isCut?: boolean
  readonly search: string
  readonly onSearch: (search: string) => void
  readonly onJoin: (serverId: string) => void
  /** The server that is being joined. */
  readonly joining?: string
}

/** The listed servers, to look through and join. */
export const FindServersList = ({ servers, isCut, search, onSearch, onJoin, joining }: FindServersListProps) => (
  <MwStack gap={4}>
    <PageTitle>Find a server</PageTitle>
    <InputGroup>
      <MwInputGroupAddon>
        <MwIcon name="search" />
      </MwInputGroupAddon>
      <MwInputGroupInput
        type="search"
        // oxlint-disable-next-line jsx-a11y/no-autofocus -- the screen is there to search
        autoFocus
        aria-label="Search servers"
        placeholder="Search by name or description"
        value={search}
        onValueChange={onSearch}
      />
    </InputGroup>
    {servers?.length === 0 && (
      <Note role="status">{search.trim() ? 'No listed server matches that.' : 'No servers are listed yet.'}</Note>
    )}
    {servers && servers.length > 0 && (
      <MwItemGroup variant="bordered" aria-label="Servers">
        {servers.map(server => (
          <ServerRow
            key={server.id}
            server={server}
            isJoining={server.id === joining}
            isDisabled={joining !== undefined}
            onJoin={() => onJoin(server.id)}
          />
        ))}
      </MwItemGroup>
    )}
    {isCut && <Note>There are more servers than these. Search to find the others.</Note>}
  </MwStack>
)

type ServerRowProps = {
  readonly server: PublicServer
  readonly isJoining: boolean
  readonly isDisabled: boolean
  readonly onJoin: () => void
}

const ServerRow = ({ server, isJoining, isDisabled, onJoin }: ServerRowProps) => (
  <Item>
    <MwItemMedia>
      <ServerTile server={server} size="tile" />
    </MwItemMedia>
    <MwItemContent>
      <MwItemTitle>{server.name}</MwItemTitle>
      {server.description && <MwItemDescription wrap>{server.description}</MwItemDescription>}
      <MwItemDescription>{countsLine(server)}</MwItemDescription>
    </MwItemContent>
    <MwItemActions>
      <Button
        size="small"
        variant="secondary"
        aria-label={isJoining ? undefined : `Join ${server.name}`}
        aria-busy={isJoining}
        disabled={isDisabled}
        data-agent-confirm="Joins this server as you"
        onClick={onJoin}
      >
        <MwButtonSpinner />
        {isJoining ? 'Joining…' : 'Join'}
      </Button>
    </MwItemActions>
  </Item>
)
