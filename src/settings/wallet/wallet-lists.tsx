import { QuietButton } from '#design/button/button.tsx'
import { Badge } from '#design/indicators/badge.tsx'
import { MwItemGroup } from '#design/items/item-list.tsx'
import { Item, ItemText, MwItemActions } from '#design/items/item.tsx'
import { MwStack } from '#design/layout/stacks.tsx'
import { MutedText } from '#design/type/text.tsx'
import { useNow } from '#src/backend/backend.ts'
import { FormHint } from '#src/forms/form-notes.tsx'
import { formatShortDate, formatShortDateTime } from '#src/lib/time/format-time.ts'
import { formatMicros } from '../billing/money.ts'
import { type CreditsAdd, otherUse, type WalletModel, type WalletUser } from './wallet-model.ts'

const CLOCK_MS = 30_000

/** Who has put credits into a wallet. */
export function CreditsAdded({ adds }: { readonly adds: readonly CreditsAdd[] }) {
  const now = useNow(
    CLOCK_MS,
    adds.some(({ pendingUntil }) => pendingUntil !== undefined),
  )
  if (adds.length === 0) return <MutedText>Nobody has added credits yet.</MutedText>
  return (
    <MwItemGroup flush aria-label="Credits added">
      {adds.map(({ key, by, micros, at, how, pendingUntil }) => (
        <Item key={key}>
          <ItemText title={by}>
            {how === 'moved' ? 'Moved from their credits' : 'Bought'} · {formatShortDate(at)}
          </ItemText>
          <MwItemActions>
            {pendingUntil !== undefined && pendingUntil > now && (
              <Badge variant="outline">Ready {formatShortDateTime(pendingUntil)}</Badge>
            )}
            {formatMicros(micros)}
          </MwItemActions>
        </Item>
      ))}
    </MwItemGroup>
  )
}

type WalletUseProps = {
  readonly wallet: Pick<WalletModel, 'use' | 'usedMicros'>
  /** Where limits can be set. */
  readonly onLimit?: (user: WalletUser) => void
}

/** Who has used a wallet this month. */
export function WalletUse({ wallet, onLimit }: WalletUseProps) {
  const rest = otherUse(wallet)
  if (wallet.use.length === 0 && rest === 0) return <MutedText>No use this month yet.</MutedText>
  return (
    <MwStack gap={2}>
      <MwItemGroup flush>
        {wallet.use.map(user => (
          <Item key={user.key} data-slot="wallet-person">
            <ItemText title={user.name} />
            <MwItemActions>
              {formatMicros(user.usedMicros)} used
              {onLimit && (
                <QuietButton aria-label={`Set ${user.name}'s limit`} onClick={() => onLimit(user)}>
                  Limit
                </QuietButton>
              )}
            </MwItemActions>
          </Item>
        ))}
        {rest > 0 && (
          <Item>
            <ItemText title="Apps and other use" />
            <MwItemActions>{formatMicros(rest)} used</MwItemActions>
          </Item>
        )}
      </MwItemGroup>
      <FormHint>Use this month for each person, and the monthly limit each one can draw.</FormHint>
    </MwStack>
  )
}
