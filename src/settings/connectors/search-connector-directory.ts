import { z } from '#core/zod.ts'
import type { DirectoryListing } from '#src/connectors/connector-source.ts'
import { cutText } from '#src/lib/cut-text.ts'
import { fetchInSession } from '#src/lib/session-scope.ts'
import { knownMcpServers } from './known-mcp-servers.ts'

const REGISTRY = 'https://registry.modelcontextprotocol.io'
const LONGEST_WAIT_MS = 8_000
const MAX_ASKED = 60
const MAX_LISTED = 30
const MAX_TITLE_CHARS = 60
const MAX_DESCRIPTION_CHARS = 200

type RegistryServer = z.output<typeof RegistryServer>
const RegistryServer = z.object({
  name: z.string(),
  title: z.string().optional(),
  description: z.string().optional(),
  remotes: z
    .array(
      z.object({
        type: z.string(),
        url: z.string().optional(),
        headers: z.array(z.object({ isRequired: z.boolean().optional() })).optional(),
      }),
    )
    .optional(),
  icons: z.array(z.object({ src: z.string() })).optional(),
  websiteUrl: z.string().optional(),
})
const Registry = z.object({ servers: z.array(z.object({ server: z.unknown() })) })

/** Finds services that can be added, those we know first. Without words it lists just these. */
export async function searchConnectorDirectory(typed: string): Promise<readonly DirectoryListing[]> {
  const query = typed.trim().toLowerCase()
  if (!query) return knownMcpServers
  const known = knownMcpServers.filter(({ title }) => title.toLowerCase().includes(query))
  const servers = await askRegistry(query)
  const maker = query.replaceAll(/\s/g, '')
  const isByMaker = ({ name }: RegistryServer) => name.split('/', 1).some(space => space.split('.').includes(maker))
  const sorted = [...servers.filter(isByMaker), ...servers.filter(server => !isByMaker(server))]
  const found = [...known, ...sorted.flatMap(server => fromRegistryServer(server) ?? [])]
  const byAddress = new Map(found.toReversed().map(listing => [listing.url, listing]))
  return found.filter(listing => byAddress.get(listing.url) === listing).slice(0, MAX_LISTED)
}

async function askRegistry(query: string): Promise<RegistryServer[]> {
  const search = new URLSearchParams({ search: query, version: 'latest', limit: `${MAX_ASKED}` })
  const answer = await fetchInSession(`${REGISTRY}/v0.1/servers?${search}`, {
    signal: AbortSignal.timeout(LONGEST_WAIT_MS),
  })
  if (!answer.ok) {
    throw new Error(
      `The MCP Registry didn't answer (HTTP ${answer.status}). Try again, or add the server's link yourself.`,
    )
  }
  const { servers } = Registry.parse(await answer.json())
  // One that is written in another way hides no other.
  return servers.flatMap(({ server }) => RegistryServer.safeParse(server).data ?? [])
}

/** Nothing for servers that can't be reached with a link alone. */
export function fromRegistryServer(server: RegistryServer): DirectoryListing | undefined {
  const { name, title, description = '', remotes = [], icons = [], websiteUrl } = server
  const usable = remotes.filter(
    ({ url = '', headers = [] }) =>
      isSecure(url) && !url.includes('{') && !headers.some(({ isRequired }) => isRequired === true),
  )
  const remote = usable.find(({ type }) => type === 'streamable-http') ?? usable.find(({ type }) => type === 'sse')
  if (!remote?.url) return undefined
  const icon = icons.find(({ src }) => isSecure(src))?.src
  return {
    id: name,
    title: cutText(title || titleOf(name), MAX_TITLE_CHARS),
    description: cutText(description, MAX_DESCRIPTION_CHARS),
    url: remote.url,
    ...(icon && { icon }),
    ...(websiteUrl && isSecure(websiteUrl) && { website: websiteUrl }),
  }
}

const isSecure = (address: string) => address.startsWith('https://')

/** "io.github.mara/my_cool-server" is "My Cool Server". */
const titleOf = (name: string) =>
  (name.split('/').at(-1) ?? '').replaceAll(/[-_]+/g, ' ').replaceAll(/(?<=^| )./g, letter => letter.toUpperCase())
