import * as stylex from '@stylexjs/stylex'
import type { ReactNode } from 'react'
import { Button } from '#design/button/button.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { Caption, Text } from '#design/type/text.tsx'
import type { DesignNode } from '../design/design-graph.ts'
import type { ResourceTitle } from '../design/resource-titles.ts'
import { nodeLabel, type ResourceNodeType } from '../design/resource-types.ts'

type ResourceListProps = {
  readonly nodes: readonly DesignNode[]
  readonly titles: ReadonlyMap<string, ResourceTitle>
  readonly renderIcon: (type: ResourceNodeType) => ReactNode
  readonly onSelect: (id: string) => void
}

/** The graph's resources as plain rows. */
export const ResourceList = ({ nodes, titles, renderIcon, onSelect }: ResourceListProps) => (
  <div className={`infra-resource-list ${list}`}>
    {nodes.map(node => {
      const { id, name, type, runtime } = node
      const { title, secondary, tooltip } = titles.get(id) ?? { title: name || 'Unnamed resource' }
      return (
        <Button
          key={id}
          variant="ghost"
          align="start"
          className={`infra-list-row ${row}`}
          title={tooltip}
          onClick={() => onSelect(id)}
        >
          {renderIcon(type)}
          <span {...stylex.props(styles.words)}>
            <Text variant="label">{title}</Text>
            <Caption>
              {secondary || nodeLabel(node)} · {runtime ? 'Linked' : 'Planned'}
            </Caption>
          </span>
          <MwIcon name="chevron" size="small" />
        </Button>
      )
    })}
  </div>
)

const styles = stylex.create({
  list: {
    display: 'grid',
    alignContent: 'start',
    gap: spaceTokens.size1,
    height: '100%',
    overflowY: 'auto',
    padding: spaceTokens.size4,
  },
  row: { gap: spaceTokens.size3, height: 'auto', paddingBlock: spaceTokens.size2, width: '100%' },
  words: { display: 'grid', flexGrow: 1, minWidth: 0, textAlign: 'start' },
})

const { className: list } = stylex.props(styles.list)
const { className: row } = stylex.props(styles.row)
