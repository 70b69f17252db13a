import * as stylex from '@stylexjs/stylex'
import { use, useMemo, useState } from 'react'
import { Button, OutlineButton, SmallButton } from '#design/button/button.tsx'
import { LabelledField } from '#design/fields/field.tsx'
import { Badge } from '#design/indicators/badge.tsx'
import { Input } from '#design/fields/input.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { Callout, MwCalloutDescription, MwCalloutTitle } from '#design/notices/callout.tsx'
import { hairlines } from '#design/styles/hairlines.ts'
import { cornerTokens, spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { Caption, Meta, Note } from '#design/type/text.tsx'
import type { GraphRequest } from '#src/agent/surfaces/surface-host.ts'
import { FilterButtons } from '#src/forms/filter-buttons.tsx'
import { InfrastructureCanvas } from '../../../canvas/infrastructure-canvas.tsx'
import { resourceTitles } from '../../../design/resource-titles.ts'
import { type GraphSelection, viewGraphSelection } from '../../format/graph-selection.ts'
import { type GraphComponent, graphComponentSchema } from '../../format/view-components.ts'
import { type GraphHost, GraphHostContext } from './graph-host.ts'

const groupings = [
  { id: 'none', label: 'No grouping' },
  { id: 'kind', label: 'Group by kind' },
  { id: 'app', label: 'Group by app' },
  { id: 'environment', label: 'Group by environment' },
] as const
type Grouping = (typeof groupings)[number]['id']

/** The part of the project's graph that a view has chosen. It can be looked through, and changes nothing. */
export function ViewGraph({ component, ...request }: GraphRequest) {
  const host = use(GraphHostContext)
  const { data: selector } = graphComponentSchema.safeParse(component)
  if (!host || !selector) {
    return (
      <GraphNotice title="Graph unavailable">
        {host ? 'Review this graph’s saved selector.' : 'Open this view in its project to load the authorized graph.'}
      </GraphNotice>
    )
  }
  return <SelectedGraph {...request} host={host} selector={selector} />
}

const GraphNotice = ({ title, children }: { readonly title: string; readonly children: string }) => (
  <Callout variant="warning">
    <MwCalloutTitle>{title}</MwCalloutTitle>
    <MwCalloutDescription>{children}</MwCalloutDescription>
  </Callout>
)

type SelectedProps = Omit<GraphRequest, 'component'> & { readonly host: GraphHost; readonly selector: GraphComponent }

function SelectedGraph({ host, selector, label, onSelect, onOpen }: SelectedProps) {
  const [search, setSearch] = useState('')
  const [chosen, setChosen] = useState<Grouping>()
  const [isList, setList] = useState(false)
  const groupBy = chosen ?? selector.groupBy ?? 'none'
  const shown = useMemo(
    () => shownGraph(host.graph, selector, groupBy, search),
    [host.graph, selector, groupBy, search],
  )
  const titles = useMemo(() => resourceTitles(host.graph.nodes), [host.graph])
  if (!shown) {
    return (
      <GraphNotice title="Graph needs attention">
        A saved resource is no longer available in this project. The view and its drafts are kept. Review its source to
        update the selector.
      </GraphNotice>
    )
  }
  const { nodes } = shown.graph
  const selected = host.graph.nodes.find(({ id }) => id === host.selected)
  const isOutside = selected && !nodes.some(({ id }) => id === selected.id)
  const selection = selected
    ? ` · Selected ${titles.get(selected.id)?.title ?? selected.name}${isOutside ? ' outside this filter' : ''}`
    : ''
  return (
    <section aria-label={label} {...stylex.props(styles.section)}>
      <div {...stylex.props(styles.controls)}>
        <LabelledField label={`Filter ${label}`} className={filter}>
          <Input value={search} maxLength={200} onValueChange={setSearch} />
        </LabelledField>
        <OutlineButton disabled={search === ''} onClick={() => setSearch('')}>
          Clear filter
        </OutlineButton>
        <OutlineButton onClick={() => setList(!isList)}>{isList ? 'Show graph' : 'Show resource list'}</OutlineButton>
      </div>
      <div role="group" aria-label={`Group ${label}`}>
        <FilterButtons filters={groupings} chosen={groupBy} onChoose={setChosen} />
      </div>
      <Meta as="p" role="status">
        {`${nodes.length} of ${host.graph.nodes.length} resources${selection}. Connections describe their recorded evidence; they don’t establish traffic or health.`}
      </Meta>
      {nodes.length > 0 ? (
        <div {...stylex.props(isList ? undefined : [hairlines.around, styles.canvas])}>
          <InfrastructureCanvas
            graph={shown.graph}
            selected={host.selected ?? null}
            selectedEdge={null}
            readOnly
            list={isList}
            renderIcon={gridIcon}
            onSelect={id => id !== null && onSelect?.(id)}
            onSelectEdge={nothing}
            onAdd={nothing}
            onTemplates={nothing}
            dispatch={nothing}
          />
        </div>
      ) : (
        <Note>No resources match this filter. Clear it to show the saved selection.</Note>
      )}
      {shown.groups.map(group => (
        <section key={group.label} aria-label={group.label} {...stylex.props(styles.group)}>
          <Caption as="p">{group.label}</Caption>
          {group.nodes.map(({ id, name }) => {
            const { title = name, secondary } = titles.get(id) ?? {}
            return (
              <div key={id} {...stylex.props(styles.row)}>
                <Button
                  variant={id === host.selected ? 'secondary' : 'ghost'}
                  size="small"
                  align="start"
                  {...stylex.props(styles.resource)}
                  data-infrastructure-graph-node={id}
                  aria-pressed={id === host.selected}
                  disabled={!onSelect}
                  onClick={() => onSelect?.(id)}
                >
                  {secondary ? `${title} · ${secondary}` : title}
                </Button>
                {shown.highlighted.has(id) && <Badge variant="secondary">Highlighted</Badge>}
                {onOpen && <SmallButton onClick={() => onOpen(id)}>{`Open ${title} workspace`}</SmallButton>}
              </div>
            )
          })}
        </section>
      ))}
    </section>
  )
}

const gridIcon = () => <MwIcon name="grid" />
const nothing = () => undefined

/** What the person's filter leaves of the view's own selection; nothing when that names a resource that is gone. */
function shownGraph(
  graph: GraphHost['graph'],
  selector: GraphComponent,
  groupBy: Grouping,
  search: string,
): GraphSelection | undefined {
  try {
    const saved = viewGraphSelection(graph, { ...selector, groupBy })
    const known = new Set(saved.graph.nodes.map(({ id }) => id))
    return viewGraphSelection(saved.graph, {
      filter: { search },
      groupBy,
      highlightNodeIds: selector.highlightNodeIds?.filter(id => known.has(id)),
    })
  } catch {
    return undefined
  }
}

const styles = stylex.create({
  section: { display: 'grid', gap: spaceTokens.size3, minWidth: 0 },
  controls: { alignItems: 'end', display: 'flex', flexWrap: 'wrap', gap: spaceTokens.size2 },
  filter: { flexBasis: '14rem', flexGrow: 1 },
  canvas: {
    borderRadius: cornerTokens.cornerMedium,
    height: '24rem',
    overflow: 'hidden',
    position: 'relative',
  },
  group: { display: 'grid', gap: spaceTokens.size1 },
  row: { alignItems: 'center', display: 'flex', flexWrap: 'wrap', gap: spaceTokens.size2 },
  resource: { flexGrow: 1, minWidth: 0 },
})

const { className: filter } = stylex.props(styles.filter)
