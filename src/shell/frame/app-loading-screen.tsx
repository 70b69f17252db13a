import * as stylex from '@stylexjs/stylex'
import { Skeleton } from '#design/indicators/skeleton.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { afterSteps, entrances } from '#design/motion/entrances.ts'
import { colorTokens, dimensionTokens, strokeTokens } from '#design/tokens/tokens.stylex.ts'
import { WaitingRows } from './waiting-rows.tsx'

/** The application's outline, for as long as nobody knows what belongs into it. */
export const AppLoadingScreen = () => (
  <MwRow role="status" aria-label="Loading harborloom" wrap={false} align="stretch" grow className={screen}>
    <MwStack gap={4} padding={3} className={side}>
      <Skeleton variant="block" size="medium" />
      <Line length="short" />
      <Line length="medium" />
      <Line length="short" />
      <Line length="medium" />
      <Line length="short" />
    </MwStack>
    <MwStack grow className={conversation}>
      <MwStack padding={3}>
        <Line length="medium" />
      </MwStack>
      <MwStack grow aria-hidden="true">
        <WaitingRows />
      </MwStack>
      <MwStack padding={4}>
        <Skeleton variant="block" />
      </MwStack>
    </MwStack>
  </MwRow>
)

const Line = ({ length }: { readonly length: 'short' | 'medium' }) => <Skeleton length={length} />

const styles = stylex.create({
  side: { flexShrink: 0, overflow: 'hidden', width: dimensionTokens.widthSidebarMinimum },
  conversation: {
    backgroundColor: colorTokens.backgroundContent,
    borderInlineStartColor: colorTokens.borderDefault,
    borderInlineStartStyle: 'solid',
    borderInlineStartWidth: strokeTokens.widthHairline,
  },
})
const { className: screen } = stylex.props(entrances.fade, afterSteps(8))
const { className: side } = stylex.props(styles.side)
const { className: conversation } = stylex.props(styles.conversation)
