import * as stylex from '@stylexjs/stylex'
import { MwIcon } from '#design/icons/icon.tsx'
import { MwStatusPillDot, MwStatusPillText, StatusPill } from '#design/indicators/status-pill.tsx'
import { ButtonRoot } from '#kit/controls/button/button-root.tsx'

type WaitingOnYouPillProps = { readonly waiting?: number; readonly onOpenThreads: () => void }

/** Says above the chat's composer how much waits for the viewer. */
export const WaitingOnYouPill = ({ waiting = 0, onOpenThreads }: WaitingOnYouPillProps) =>
  waiting > 0 && (
    <StatusPill
      floating
      arrow
      render={<ButtonRoot />}
      aria-label={`${waiting === 1 ? '1 thread is' : `${waiting} threads are`} waiting on you. Open threads`}
      onClick={onOpenThreads}
      {...stylex.props(styles.pill)}
    >
      <MwStatusPillDot tone="warning">
        <MwIcon name="help" size="small" />
      </MwStatusPillDot>
      <MwStatusPillText>Waiting on you · {waiting}</MwStatusPillText>
    </StatusPill>
  )

const styles = stylex.create({ pill: { alignSelf: 'center' } })
