import * as stylex from '@stylexjs/stylex'
import { useEffect, useRef } from 'react'
import { Button } from '#design/button/button.tsx'
import { MwButtonSpinner } from '#design/button/button-spinner.tsx'
import { MwRow } from '#design/layout/stacks.tsx'
import { hairlines } from '#design/styles/hairlines.ts'
import { cornerTokens, spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { MwHeading } from '#design/type/heading.tsx'
import { ProposedChangeReview } from '../../views/resource-state/proposed-change-review.tsx'
import type { OperationPreview } from '../../views/runtime/operation-preview.ts'

type ReviewProps = {
  readonly title: string
  readonly preview: OperationPreview
  readonly busy: boolean
  readonly onConfirm: (byAgent: boolean) => Promise<void>
  readonly onKeepEditing: () => void
}

/** Lets a person read a change before it is sent. */
export function CommandReview({ title, preview, busy, onConfirm, onKeepEditing }: ReviewProps) {
  const element = useRef<HTMLElement>(null)
  useEffect(() => {
    // The form that had the focus can't be used meanwhile.
    if (document.activeElement === document.body) element.current?.focus()
  }, [])
  return (
    <section
      ref={element}
      tabIndex={-1}
      aria-label="Review resource change"
      {...stylex.props(hairlines.around, styles.review)}
    >
      <MwHeading level="h3">{title}</MwHeading>
      <ProposedChangeReview preview={preview} />
      <MwRow gap={2}>
        <Button
          disabled={busy}
          data-agent-confirm="Apply this reviewed resource change?"
          onClick={(_, { source }) => onConfirm(source === 'agent')}
        >
          <MwButtonSpinner />
          Confirm resource change
        </Button>
        <Button variant="ghost" disabled={busy} onClick={onKeepEditing}>
          Keep editing
        </Button>
      </MwRow>
    </section>
  )
}

const styles = stylex.create({
  review: {
    borderRadius: cornerTokens.cornerMedium,
    display: 'grid',
    gap: spaceTokens.size4,
    gridTemplateColumns: 'minmax(0, 1fr)',
    minWidth: 0,
    outlineStyle: 'none',
    padding: spaceTokens.size4,
  },
})
