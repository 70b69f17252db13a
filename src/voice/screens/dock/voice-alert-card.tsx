import * as stylex from '@stylexjs/stylex'
import { Button } from '#design/button/button.tsx'
import { IconButton } from '#design/button/icon-button.tsx'
import { Card } from '#design/card/card.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { MwRow } from '#design/layout/stacks.tsx'
import { colorTokens, spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { Meta, Text } from '#design/type/text.tsx'
import { Tipped } from '../stage/voice-control-button.tsx'

type VoiceAlertCardProps = {
  readonly title: string
  readonly description?: string
  readonly place: string
  readonly action: { readonly label: string; readonly onAction: () => void }
  readonly onDismiss: () => void
}

/** Says in the sidebar why there is no call, and what helps. */
export const VoiceAlertCard = ({ title, description, place, action, onDismiss }: VoiceAlertCardProps) => (
  <Card role="alert" flat padding="small" {...stylex.props(styles.column)}>
    <MwRow align="start" wrap={false} gap={2}>
      <MwIcon name="warning" size="small" {...stylex.props(styles.sign)} />
      <Text variant="label" {...stylex.props(styles.rest)}>
        {title}
      </Text>
      <Tipped tip="Dismiss">
        <IconButton icon="close" aria-label="Dismiss" onClick={onDismiss} />
      </Tipped>
    </MwRow>
    <Text title={place} {...stylex.props(styles.line)}>
      {place}
    </Text>
    {description && <Meta as="p">{description}</Meta>}
    <Button variant="secondary" size="small" {...stylex.props(styles.start)} onClick={action.onAction}>
      {action.label}
    </Button>
  </Card>
)

const styles = stylex.create({
  column: {
    backgroundColor: colorTokens.backgroundPanel,
    display: 'flex',
    flexDirection: 'column',
    gap: spaceTokens.size1_5,
    minWidth: 0,
  },
  sign: { color: colorTokens.textWarning, flexShrink: 0, marginBlockStart: spaceTokens.size1 },
  rest: { flexGrow: 1, paddingBlock: spaceTokens.size0_5 },
  line: { minWidth: 0, overflow: 'hidden', textOverflow: 'ellipsis', whiteSpace: 'nowrap' },
  start: { alignSelf: 'start' },
})
