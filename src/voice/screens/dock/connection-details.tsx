import * as stylex from '@stylexjs/stylex'
import { LinkButton } from '#design/button/link-button.tsx'
import { Facts, MwFactsLabel, MwFactsRow, MwFactsValue } from '#design/facts/facts.tsx'
import { type IconName, MwIcon } from '#design/icons/icon.tsx'
import { MwPopoverContent, MwPopoverDescription, MwPopoverTitle } from '#design/overlays/popover.tsx'
import { colorTokens } from '#design/tokens/tokens.stylex.ts'
import { Meta } from '#design/type/text.tsx'
import { PopoverTrigger } from '#kit/overlays/popover/popover-parts.tsx'
import type { CallQuality, CallStats } from '../../audio/call-quality.ts'

const connectionQualityLooks: Readonly<Record<CallQuality, { readonly icon: IconName; readonly label: string }>> = {
  good: { icon: 'signalHigh', label: 'Voice connected' },
  fair: { icon: 'signalMedium', label: 'Voice connected' },
  poor: { icon: 'signalLow', label: 'Poor connection' },
}

export const formatReading = (value: number | undefined, unit: string, missing = 'Measuring…'): string =>
  value === undefined ? missing : `${value}${unit}`

type ConnectionDetailsProps = {
  readonly stats: CallStats | null
  /** The card, whose width the popup takes. */
  readonly anchor: HTMLElement | null
}

/** How the connection does, in a word and, when pressed, in figures. Must be inside a `PopoverRoot`. */
export function ConnectionDetails({ stats, anchor }: ConnectionDetailsProps) {
  const { quality = 'good', ping, loss, jitter } = stats ?? {}
  const { icon, label } = connectionQualityLooks[quality]
  // The far end measures these only while one sends.
  const isSilent = ping !== undefined && (loss === undefined || jitter === undefined)
  const missing = isSilent ? 'No reading' : undefined
  const facts = [
    ['Ping', formatReading(ping, ' ms')],
    ['Packet loss', formatReading(loss, '%', missing)],
    ['Jitter', formatReading(jitter, ' ms', missing)],
  ] as const
  return (
    <>
      <PopoverTrigger
        render={<LinkButton className={colors[quality]} />}
        aria-label={`${label}. Show connection details`}
        title="Connection details"
      >
        <MwIcon name={icon} /> {label}
      </PopoverTrigger>
      <MwPopoverContent anchor={anchor} side="top" align="start" {...stylex.props(styles.popup)}>
        <MwPopoverTitle>Connection</MwPopoverTitle>
        <MwPopoverDescription>
          {quality === 'poor'
            ? 'Your connection to voice is slow or dropping audio. Others may hear you cut out.'
            : 'How long your audio takes to reach voice and come back.'}
        </MwPopoverDescription>
        <Facts variant="leaders">
          {facts.map(([name, value]) => (
            <MwFactsRow key={name}>
              <MwFactsLabel>{name}</MwFactsLabel>
              <MwFactsValue {...stylex.props(styles.reading)}>{value}</MwFactsValue>
            </MwFactsRow>
          ))}
        </Facts>
        {isSilent && <Meta as="p">Waiting for a reading of your audio.</Meta>}
      </MwPopoverContent>
    </>
  )
}

const styles = stylex.create({
  line: { minWidth: 0, textAlign: 'start', whiteSpace: 'normal' },
  good: { '--mw-link-color': colorTokens.textSuccess },
  fair: { '--mw-link-color': colorTokens.textMuted },
  poor: { '--mw-link-color': colorTokens.textDestructive },
  popup: { width: 'var(--anchor-width)' },
  reading: { flexShrink: 0, whiteSpace: 'nowrap' },
})
const colors = {
  good: stylex.props(styles.line, styles.good).className,
  fair: stylex.props(styles.line, styles.fair).className,
  poor: stylex.props(styles.line, styles.poor).className,
}
