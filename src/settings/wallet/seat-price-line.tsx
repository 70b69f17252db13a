import { MwSettingRowDescription, MwSettingRowLabel, SettingRow } from '#design/fields/setting-row.tsx'
import { formatMicros, toMicros } from '../billing/money.ts'

type SeatPriceLineProps = { readonly seats: number; readonly plan?: string }

/** What a server's next bill will be. */
export function SeatPriceLine({ seats, plan }: SeatPriceLineProps) {
  const yearly = plan === 'business-yearly'
  const price = toMicros(yearly ? 300 : 30)
  return (
    <SettingRow>
      <MwSettingRowLabel>
        {seats} {seats === 1 ? 'seat' : 'seats'}: {formatMicros(seats * price)} a {yearly ? 'year' : 'month'}
      </MwSettingRowLabel>
      <MwSettingRowDescription>
        The next bill charges {formatMicros(price)} for each seat, and each seat adds $20 a month of credits to this
        wallet.
      </MwSettingRowDescription>
    </SettingRow>
  )
}
