import * as stylex from '@stylexjs/stylex'
import { OutlineButton } from '#design/button/button.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { MwStack } from '#design/layout/stacks.tsx'
import { cornerTokens, spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { Caption, Text } from '#design/type/text.tsx'
import { suggestNextTypes } from '../design/add-to-design.ts'
import type { DesignGraph } from '../design/design-graph.ts'
import type { ResourceNodeType } from '../design/resource-types.ts'

type QuickAddProps = {
  readonly graph: DesignGraph
  readonly sourceId: string
  readonly onAdd: (type: ResourceNodeType) => void
  readonly onBrowse: () => void
}

/** What most often follows a resource. */
export const QuickAdd = ({ graph, sourceId, onAdd, onBrowse }: QuickAddProps) => (
  <MwStack gap={2}>
    {suggestNextTypes(graph, sourceId).map(({ type, label, description }) => (
      <OutlineButton
        key={type}
        align="start"
        {...stylex.props(styles.choice)}
        aria-label={`Add ${label}`}
        onClick={() => onAdd(type)}
      >
        <span {...stylex.props(styles.words)}>
          <Text variant="label">{label}</Text>
          <Caption>{description}</Caption>
        </span>
        <MwIcon name="plus" size="small" />
      </OutlineButton>
    ))}
    <OutlineButton onClick={onBrowse}>Choose another resource</OutlineButton>
  </MwStack>
)

const styles = stylex.create({
  choice: { borderRadius: cornerTokens.cornerLarge, height: 'auto', paddingBlock: spaceTokens.size2, width: '100%' },
  words: { display: 'grid', flexGrow: 1, minWidth: 0, textAlign: 'start', whiteSpace: 'normal' },
})
