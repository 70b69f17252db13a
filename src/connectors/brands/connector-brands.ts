import type { CSSProperties } from 'react'
import { colorTokens } from '#design/tokens/tokens.stylex.ts'
import { vercelMark } from '#src/models/makers/model-makers.ts'

type ConnectorBrand = {
  readonly key: string
  /** Subdomains belong to it too. */
  readonly hosts: readonly string[]
  readonly color?: string
  /** Of what stands on the brand's colour, where the text of accents can't be read. */
  readonly on?: string
  /** The address of a shape, drawn in the colour of the text around it. */
  readonly mark?: string
  /** The address of a picture in colours of its own. */
  readonly art?: string
}

const logos = import.meta.glob<string>('./logos/*.svg', { eager: true, import: 'default', query: '?inline' })
const logo = (name: string) => logos[`./logos/${name}.svg`]

const DARK = '#0C0D0D'

/** Well-known services, each by the hosts at which it is reached. */
export const connectorBrands: readonly ConnectorBrand[] = [
  { key: 'linear', hosts: ['linear.app'], color: '#5E6AD2', mark: logo('linear') },
  { key: 'sentry', hosts: ['sentry.io', 'sentry.dev'], color: '#6C5FC7', mark: logo('sentry') },
  { key: 'posthog', hosts: ['posthog.com'], color: '#F54E00', mark: logo('posthog') },
  { key: 'stripe', hosts: ['stripe.com'], color: '#635BFF', mark: logo('stripe') },
  { key: 'neon', hosts: ['neon.tech', 'neon.com'], color: '#00E599', on: DARK, mark: logo('neon') },
  { key: 'cloudflare', hosts: ['cloudflare.com'], color: '#F38020', mark: logo('cloudflare') },
  { key: 'atlassian', hosts: ['atlassian.com'], color: '#0052CC', mark: logo('atlassian') },
  { key: 'supabase', hosts: ['supabase.com'], color: '#3FCF8E', on: DARK, mark: logo('supabase') },
  { key: 'figma', hosts: ['figma.com'], art: logo('figma') },
  { key: 'huggingface', hosts: ['huggingface.co'], color: '#FFD21E', on: DARK, art: logo('huggingface') },
  { key: 'github', hosts: ['github.com', 'githubcopilot.com'], mark: logo('github') },
  { key: 'notion', hosts: ['notion.com', 'notion.so'], mark: logo('notion') },
  { key: 'vercel', hosts: ['vercel.com'], mark: vercelMark },
  { key: 'mobbin', hosts: ['mobbin.com'] },
]

export function brandForUrl(url: string): ConnectorBrand | undefined {
  const host = URL.parse(url)?.hostname
  if (host === undefined) return undefined
  return connectorBrands.find(({ hosts }) => hosts.some(known => host === known || host.endsWith(`.${known}`)))
}

export const hasBrandColor = (url: string): boolean => brandForUrl(url)?.color !== undefined

/** Gives the service's colours to the parts below: `brandButtonTheme` and `tintScopeTheme` read them. */
export function connectorBrandStyle(url: string): CSSProperties {
  const { color, on = colorTokens.textOnAccent } = brandForUrl(url) ?? {}
  if (color === undefined) return {}
  const properties: Readonly<Record<`--${string}`, string>> = {
    '--brand': color,
    '--brand-on': on,
    '--mw-brand-color': color,
    '--mw-brand-color-text': on,
    '--mw-tint-color': color,
  }
  return properties
}
