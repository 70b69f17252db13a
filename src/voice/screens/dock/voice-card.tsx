import * as stylex from '@stylexjs/stylex'
import { type ComponentProps, type ReactNode, useState } from 'react'
import { IconButton } from '#design/button/icon-button.tsx'
import { Card, MwCardTrigger } from '#design/card/card.tsx'
import { Spinner } from '#design/indicators/spinner.tsx'
import { MwRow } from '#design/layout/stacks.tsx'
import { colorTokens, spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { Meta, Text } from '#design/type/text.tsx'
import { PopoverRoot } from '#kit/overlays/popover/popover-parts.tsx'
import type { CallStats } from '../../audio/call-quality.ts'
import { Tipped } from '../stage/voice-control-button.tsx'
import { ConnectionDetails } from './connection-details.tsx'

type VoiceCardProps = {
  readonly state: 'connecting' | 'connected' | 'reconnecting'
  readonly stats: CallStats | null
  readonly place: string
  readonly note?: ReactNode
  readonly onLeave: () => void
  /** Opens the call. */
  readonly onOpen?: () => void
  /** The buttons. */
  readonly children?: ReactNode
}

/** The call in the sidebar. */
export function VoiceCard({ state, stats, place, note, onLeave, onOpen, children }: VoiceCardProps) {
  const [card, setCard] = useState<HTMLElement | null>(null)
  return (
    <PopoverRoot onOpenChange={keepOpenForControls}>
      <Card ref={setCard} flat padding="small" data-voice-card="" {...stylex.props(styles.column)}>
        <MwRow justify="between" wrap={false} gap={2}>
          {state === 'connected' ? <ConnectionDetails stats={stats} anchor={card} /> : <Waiting state={state} />}
          <Tipped tip="Disconnect">
            <IconButton icon="hangUp" aria-label="Disconnect" data-agent-confirm="Leaves the call" onClick={onLeave} />
          </Tipped>
        </MwRow>
        {onOpen ? (
          <MwCardTrigger title={`Open call: ${place}`} onClick={onOpen} className={line}>
            {place}
          </MwCardTrigger>
        ) : (
          <Text title={place} className={line}>
            {place}
          </Text>
        )}
        {state === 'reconnecting' && (
          <Meta as="p">Your connection dropped. You'll be back in the call when it returns.</Meta>
        )}
        {note}
        {children && <div {...stylex.props(styles.buttons)}>{children}</div>}
      </Card>
    </PopoverRoot>
  )
}

const Waiting = ({ state }: Pick<VoiceCardProps, 'state'>) => (
  <Text role="status" className={state === 'reconnecting' ? warning : status}>
    <Spinner size="small" role="presentation" aria-hidden {...stylex.props(styles.calm)} />
    {state === 'reconnecting' ? 'Reconnecting…' : 'Connecting…'}
  </Text>
)

/** The call's own buttons are used while one watches its connection. */
const CONTROLS = '[data-voice-card], [data-slot=sidebar-footer] [aria-pressed]'

const keepOpenForControls: ComponentProps<typeof PopoverRoot>['onOpenChange'] = (open, details) => {
  const { reason, event } = details
  if (open || (reason !== 'outside-press' && reason !== 'focus-out')) return
  const to = event instanceof FocusEvent && event.type !== 'focusin' ? event.relatedTarget : event?.target
  if (to instanceof Element && to.closest(CONTROLS)) details.cancel()
}

const styles = stylex.create({
  column: {
    backgroundColor: colorTokens.backgroundPanel,
    display: 'flex',
    flexDirection: 'column',
    gap: spaceTokens.size1_5,
    minWidth: 0,
  },
  status: { alignItems: 'center', display: 'flex', gap: spaceTokens.size1_5 },
  warning: { color: colorTokens.textWarning },
  calm: { animationName: { default: null, '@media (prefers-reduced-motion: reduce)': 'none' } },
  line: { minWidth: 0, overflow: 'hidden', textAlign: 'start', textOverflow: 'ellipsis', whiteSpace: 'nowrap' },
  buttons: { display: 'grid', gap: spaceTokens.size1, gridAutoColumns: 'minmax(0, 1fr)', gridAutoFlow: 'column' },
})
const { className: status } = stylex.props(styles.status)
const { className: warning } = stylex.props(styles.status, styles.warning)
const { className: line } = stylex.props(styles.line)
