import type { ComponentProps } from 'react'
import { Spinner } from '../indicators/spinner.tsx'
import { MwRow } from '../layout/stacks.tsx'
import { MutedText } from '../type/text.tsx'

type LoadingLineProps = Pick<ComponentProps<typeof MwRow>, 'padding'> & {
  /** Such as "Loading files…". Screen readers hear it, and nothing of the spinner. */
  readonly children?: string
}

/** Where something small is under way. */
export const LoadingLine = ({ padding, children = 'Loading' }: LoadingLineProps) => (
  <MwRow role="status" gap={2} padding={padding}>
    <Spinner size="small" role="presentation" aria-label={undefined} aria-hidden />
    <MutedText>{children}</MutedText>
  </MwRow>
)
