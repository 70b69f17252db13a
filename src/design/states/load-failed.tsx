import { MwButtonSpinner } from '../button/button-spinner.tsx'
import { SmallButton } from '../button/button.tsx'
import { MwRow } from '../layout/stacks.tsx'
import { MutedText } from '../type/text.tsx'
import { EmptyState } from './empty-state.tsx'

type LoadFailedProps = {
  /** Such as "your servers". */
  readonly what: string
  readonly retrying?: boolean
  readonly onRetry: () => void
}

/** Takes the place of what couldn't be read. Whoever shows it goes on trying. */
export const LoadFailed = ({
  what,
  retrying,
  onRetry,
  className,
}: LoadFailedProps & { readonly className?: string }) => (
  <EmptyState
    icon="cloudOff"
    title={`Couldn't load ${what}`}
    description="Check your connection. harborloom keeps trying and shows them when it's back."
    action={<TryAgain retrying={retrying} onRetry={onRetry} />}
    className={className}
  />
)

/** The same on one line. */
export const LoadFailedInline = ({ what, retrying, onRetry }: LoadFailedProps) => (
  <MwRow role="status" gap={2}>
    <MutedText>Couldn't load {what}. harborloom keeps trying.</MutedText>
    <TryAgain retrying={retrying} onRetry={onRetry} />
  </MwRow>
)

const TryAgain = ({ retrying = false, onRetry }: Omit<LoadFailedProps, 'what'>) => (
  <SmallButton disabled={retrying} aria-busy={retrying} onClick={() => onRetry()}>
    <MwButtonSpinner />
    Try again
  </SmallButton>
)
