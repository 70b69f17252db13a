import { AlertDialogRoot } from '#kit/overlays/dialog/dialog-parts.tsx'
import { Button } from '#design/button/button.tsx'
import { MwButtonSpinner } from '#design/button/button-spinner.tsx'
import { Facts, MwFactsLabel, MwFactsRow, MwFactsValue } from '#design/facts/facts.tsx'
import {
  MwAlertDialogContent,
  MwAlertDialogDescription,
  MwAlertDialogFooter,
  MwAlertDialogHeader,
  MwAlertDialogTitle,
} from '#design/overlays/alert-dialog.tsx'
import { ProposedChangeReview } from '../../resource-state/proposed-change-review.tsx'
import type { FormValue } from '../../format/view-fields.ts'
import type { Review } from '../actions/action-state.ts'
import type { ReviewValue } from '../form/review-values.ts'
import { CancelButton } from '#src/forms/cancel-button.tsx'
import { useDialogWork } from '#src/forms/use-dialog-work.ts'

type ReviewProps = {
  readonly review: Review | undefined
  /** The view says what came of it. */
  readonly onConfirm: (review: Review, byAgent: boolean) => Promise<void>
  readonly onClose: () => void
}

/** Lets a person read a change before it is sent to a running resource. */
export function ReviewDialog({ review, onConfirm, onClose }: ReviewProps) {
  const { isBusy, run } = useDialogWork(onConfirm, { failure: 'The change may not have been made.', onClose })
  return (
    <AlertDialogRoot open={review !== undefined} onOpenChange={open => !open && onClose()}>
      {review && (
        <MwAlertDialogContent>
          <MwAlertDialogHeader>
            <MwAlertDialogTitle>{review.title}</MwAlertDialogTitle>
            <MwAlertDialogDescription>
              {`This changes ${review.resourceName}. Review the values before continuing.`}
            </MwAlertDialogDescription>
          </MwAlertDialogHeader>
          <ReviewValuesList values={review.values} />
          <ProposedChangeReview preview={review.preview} />
          <MwAlertDialogFooter>
            <CancelButton busy={isBusy} onClick={onClose} />
            <Button
              disabled={isBusy}
              data-agent-confirm="Confirm this change to the running resource."
              onClick={(_, { source }) => run(review, source === 'agent')}
            >
              <MwButtonSpinner />
              Confirm change
            </Button>
          </MwAlertDialogFooter>
        </MwAlertDialogContent>
      )}
    </AlertDialogRoot>
  )
}

const ReviewValuesList = ({ values }: { readonly values: readonly ReviewValue[] }) => (
  <Facts>
    {values.map(({ label, value, previous }, index) => (
      <MwFactsRow key={index}>
        <MwFactsLabel>{label}</MwFactsLabel>
        <MwFactsValue>
          {previous === undefined || previous === value
            ? shown(value)
            : `Earlier reading: ${shown(previous)} → Submitted: ${shown(value)}`}
        </MwFactsValue>
      </MwFactsRow>
    ))}
  </Facts>
)

const shown = (value: FormValue) => (value === null ? 'Empty' : String(value))
