import { type ReactNode, useState } from 'react'
import { Button, OutlineButton } from '#design/button/button.tsx'
import { AlertDialogClose } from '#kit/overlays/dialog/dialog-parts.tsx'
import { QuestionDialog } from '#src/forms/question-dialog.tsx'
import { useBusy } from '#src/forms/use-busy.ts'
import { formatCents } from '../billing/money.ts'
import type { SeatCharge } from './seat-counts.ts'

/** What is asked: nothing is charged where there is no charge. */
export type SeatOffer = { readonly charge?: SeatCharge }

type GivingSeats = {
  /** Answers nothing when it can't be told what the seat costs. */
  readonly prepare: (memberId: string) => Promise<SeatOffer | undefined>
  /** Gives the seat at exactly this charge, or answers the offer that holds now. */
  readonly give: (memberId: string, offer: SeatOffer) => Promise<SeatOffer | undefined>
}

/** Asks before somebody gets a seat: the dialog goes into the page, the function asks. */
export function useGiveSeat({ prepare, give }: GivingSeats): {
  readonly dialog: ReactNode
  readonly ask: (memberId: string, name: string) => Promise<unknown>
} {
  const [asked, setAsked] = useState<{ readonly id: string; readonly name: string; readonly offer: SeatOffer }>()
  const [, run] = useBusy(async (id: string, name: string, next: () => Promise<SeatOffer | undefined>) => {
    const offer = await next()
    if (offer) setAsked({ id, name, offer })
  })
  return {
    ask: (id, name) => run(id, name, () => prepare(id)),
    dialog: asked && (
      <GiveSeatDialog
        name={asked.name}
        charge={asked.offer.charge}
        onClose={() => setAsked(undefined)}
        onGive={() => void run(asked.id, asked.name, () => give(asked.id, asked.offer))}
      />
    ),
  }
}

type GiveSeatDialogProps = {
  readonly name: string
  readonly charge?: SeatCharge
  readonly onClose: () => void
  readonly onGive: () => void
}

export const GiveSeatDialog = ({ name, charge, onClose, onGive }: GiveSeatDialogProps) => (
  <QuestionDialog
    title={`Give ${name} a seat?`}
    description={
      charge
        ? `Every seat is taken, so this adds one: ${charge.seats} seats at ${formatCents(charge.priceCents)} each. The card on file pays now for the rest of this period, and the seat brings credits for the same share of the month.`
        : "A paid seat is free, so there's no new charge."
    }
    onClose={onClose}
  >
    <AlertDialogClose render={<OutlineButton />}>Cancel</AlertDialogClose>
    <AlertDialogClose
      render={<Button data-agent-confirm={`Gives ${name} a seat${charge ? ' and charges for one more' : ''}`} />}
      onClick={onGive}
    >
      {charge ? 'Add a seat and give it' : 'Give seat'}
    </AlertDialogClose>
  </QuestionDialog>
)
