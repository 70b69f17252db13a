import { useState } from 'react'
import { Button, OutlineButton, SmallButton } from '#design/button/button.tsx'
import {
  MwSettingRowControl,
  MwSettingRowDescription,
  MwSettingRowLabel,
  SettingRow,
} from '#design/fields/setting-row.tsx'
import { Badge } from '#design/indicators/badge.tsx'
import { AlertDialogClose } from '#kit/overlays/dialog/dialog-parts.tsx'
import { QuestionDialog } from '#src/forms/question-dialog.tsx'
import { SettingsGroup } from '#src/forms/setting-rows/settings-group.tsx'
import { formatLongDate } from '#src/lib/time/format-time.ts'

export type SeatPlan = 'business' | 'business-yearly'

type ServerKindSettingProps = {
  readonly kind: 'business' | 'community'
  /** When a business server turns back, in milliseconds. */
  readonly endsAt?: number
  readonly isPublic: boolean
  readonly mayPay: boolean
  readonly onPay: (plan: SeatPlan) => void
}

/** Whether a server's bots are paid for by the seat, and the way to that. */
export function ServerKindSetting({ kind, endsAt, isPublic, mayPay, onPay }: ServerKindSettingProps) {
  const [isAsking, setAsking] = useState(false)
  const business = kind === 'business'
  return (
    <SettingsGroup title="Server kind">
      <SettingRow data-setting="server-kind">
        <MwSettingRowLabel>{business ? 'Business server' : 'Community server'}</MwSettingRowLabel>
        <MwSettingRowDescription>{kindWords(business, endsAt)}</MwSettingRowDescription>
        {business && (
          <MwSettingRowControl short>
            {endsAt === undefined ? (
              <Badge variant="secondary">Business</Badge>
            ) : (
              <Badge variant="outline">Ending</Badge>
            )}
          </MwSettingRowControl>
        )}
      </SettingRow>
      {mayPay && (!business || endsAt !== undefined) && (
        <SettingRow>
          <MwSettingRowLabel>{business ? 'Pay again' : 'Make it a business server'}</MwSettingRowLabel>
          <MwSettingRowDescription>
            {isPublic
              ? 'A business server is private. Make the server private first.'
              : 'A seat is $30 a month, or $300 a year. The first seat is yours.'}
          </MwSettingRowDescription>
          <MwSettingRowControl short kind="action">
            <SmallButton disabled={isPublic} onClick={() => setAsking(true)}>
              {business ? 'Pay for seats' : 'Choose seats'}
            </SmallButton>
          </MwSettingRowControl>
        </SettingRow>
      )}
      {isAsking && <SeatPlanDialog business={business} onClose={() => setAsking(false)} onPay={onPay} />}
    </SettingsGroup>
  )
}

function kindWords(business: boolean, endsAt: number | undefined): string {
  if (!business) return 'Free at any size. Bots are paid for by the person who asks, or by a wallet someone funded.'
  if (endsAt === undefined)
    return "Billed by the seat. Each seat adds $20 a month to the server's wallet. It stays private."
  return `Its seats ended. Bots and building are paused, and it turns back into a community server on ${formatLongDate(endsAt)} unless someone pays again.`
}

type SeatPlanDialogProps = Pick<ServerKindSettingProps, 'onPay'> & {
  readonly business: boolean
  readonly onClose: () => void
}

export const SeatPlanDialog = ({ business, onClose, onPay }: SeatPlanDialogProps) => (
  <QuestionDialog
    title={business ? 'Pay for seats again?' : 'Make this a business server?'}
    description="You pay for one seat now, and it's yours. People with a seat ask bots, build and publish, and each seat adds $20 a month of credits to the server's wallet. Everyone else is chat-only: up to 5 for each seat, free. You can add seats later."
    onClose={onClose}
  >
    <AlertDialogClose render={<Button variant="ghost" />}>Cancel</AlertDialogClose>
    <AlertDialogClose
      render={<OutlineButton data-agent-confirm="Opens the payment page for one yearly seat" />}
      onClick={() => onPay('business-yearly')}
    >
      $300 a year
    </AlertDialogClose>
    <AlertDialogClose
      render={<Button data-agent-confirm="Opens the payment page for one monthly seat" />}
      onClick={() => onPay('business')}
    >
      $30 a month
    </AlertDialogClose>
  </QuestionDialog>
)
