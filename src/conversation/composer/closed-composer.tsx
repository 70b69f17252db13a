import * as stylex from '@stylexjs/stylex'
import { createContext, use } from 'react'
import { spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { useUntil } from '#src/backend/clocks.ts'
import { formatClockTime } from '#src/lib/time/format-time.ts'
import { AutoGrowTextarea } from './auto-grow-textarea.tsx'
import { ComposerForm } from './composer-frame.tsx'

/** Until when the person can't write in the open server. */
export const TimeoutContext = createContext<number | undefined>(undefined)

/** Why nothing can be written here now; nothing when it can. */
export function useTimeoutNote(): string | undefined {
  const until = use(TimeoutContext)
  const isMuted = useUntil(until)
  return isMuted && until !== undefined ? `You're timed out until ${formatClockTime(until)}` : undefined
}

/** Stands where somebody would write who can't now. */
export const ClosedComposer = ({ label, note }: { readonly label: string; readonly note: string }) => (
  <ComposerForm inline data-slot="composer">
    <div {...stylex.props(styles.row)}>
      <AutoGrowTextarea variant="plain" rows={1} aria-label={label} placeholder={note} disabled />
    </div>
  </ComposerForm>
)

const styles = stylex.create({ row: { display: 'flex', padding: spaceTokens.size1 } })
