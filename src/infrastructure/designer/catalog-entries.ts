import type { IconName } from '#design/icons/icon.tsx'
import { type AppTemplate, appTemplates } from '../design/app-templates.ts'
import { cloudProductAreas } from '../design/cloud-product-areas.ts'
import { connectionLabel } from '../design/connection-label.ts'
import type { DesignNode } from '../design/design-graph.ts'
import { type ResourceNodeType, resourceTypeInfo, resourceTypes } from '../design/resource-types.ts'

export type CatalogSection = 'templates' | 'resources'

/** Something to add: a template, or one resource. */
export type CatalogEntry = {
  readonly id: string
  readonly type: ResourceNodeType
  readonly label: string
  readonly group: string
  readonly description: string
  /** For a resource of the provider, its area there. */
  readonly kind?: string
  readonly template?: AppTemplate
}

const templates = appTemplates.map((template): CatalogEntry & { readonly template: AppTemplate } => ({
  id: template.id,
  type: template.nodes[0]?.type ?? 'service',
  label: template.title,
  group: template.category,
  description: template.description,
  template,
}))

const resources: readonly CatalogEntry[] = [
  ...cloudProductAreas.map(({ id, label, commands }) => ({
    id: `cf:${id}`,
    type: 'resource' as const,
    kind: id,
    label,
    group: 'Cloudflare',
    description: `${commands} command definitions from Cloudflare CLI. Available controls depend on your app connection.`,
  })),
  ...resourceTypes.map(({ type, label, group, description }) => ({ id: type, type, label, group, description })),
]

/** The entries in which every word of the search occurs; of resources only those that can be connected. */
export function findEntries(
  section: CatalogSection,
  search: string,
  connectFrom: DesignNode | undefined,
): readonly CatalogEntry[] {
  const terms = search.trim().toLowerCase().split(/\s+/)
  const matches = (...texts: readonly string[]) => {
    const text = texts.join(' ').toLowerCase()
    return terms.every(term => text.includes(term))
  }
  if (section === 'templates') {
    return templates.filter(({ label, group, description, template: { when, nodes } }) =>
      matches(label, group, description, when, ...nodes.map(({ type }) => resourceTypeInfo(type).label)),
    )
  }
  return resources.filter(
    ({ type, label, group, description }) =>
      matches(label, group, description) && (!connectFrom || connectionLabel(connectFrom.type, type)),
  )
}

const icons: Readonly<Partial<Record<ResourceNodeType, IconName>>> = {
  website: 'globe',
  files: 'files',
  database: 'database',
  kv: 'database',
  vector: 'database',
  model: 'brain',
  state: 'share',
  queue: 'grid',
  workflow: 'grid',
  schedule: 'grid',
}

export const templateTypeIcon = (type: ResourceNodeType): IconName => icons[type] ?? 'fileCode'
