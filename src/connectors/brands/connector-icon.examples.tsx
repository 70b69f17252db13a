import { MwRow } from '#design/layout/stacks.tsx'
import { connectorBrands } from './connector-brands.ts'
import { ConnectorIcon } from './connector-icon.tsx'

const urls = [
  ...connectorBrands.map(({ hosts: [host = ''] }) => `https://mcp.${host}/mcp`),
  'https://tides.example.com',
]

export const examples = Object.fromEntries(
  (['sm', 'md', 'lg'] as const).map(size => [
    size,
    <MwRow key={size}>
      {urls.map(url => (
        <ConnectorIcon key={url} url={url} name={url.slice('https://mcp.'.length)} size={size} />
      ))}
    </MwRow>,
  ]),
)
