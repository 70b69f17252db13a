import { QuietButton, SmallButton } from '#design/button/button.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { Caption, Text } from '#design/type/text.tsx'

type OvertakenNoticeProps = {
  /** What was saved since, by somebody else or from another device. */
  readonly theirs: string
  readonly onKeepMine: () => void
  readonly onTakeTheirs: () => void
}

/** Says that a text was changed elsewhere while this person was writing it, and lets them choose. */
export const OvertakenNotice = ({ theirs, onKeepMine, onTakeTheirs }: OvertakenNoticeProps) => (
  <MwStack gap={2} role="alert">
    <Text variant="caption">
      {theirs
        ? 'This was changed elsewhere while you were writing, so yours isn’t saved yet. It now says:'
        : 'This was emptied elsewhere while you were writing, so yours isn’t saved yet.'}
    </Text>
    {theirs && <Caption style={{ maxHeight: '8lh', overflowY: 'auto', whiteSpace: 'pre-wrap' }}>{theirs}</Caption>}
    <MwRow gap={2}>
      <SmallButton onClick={onKeepMine}>Save mine</SmallButton>
      <QuietButton onClick={onTakeTheirs}>Keep theirs</QuietButton>
    </MwRow>
  </MwStack>
)
