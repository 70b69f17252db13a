import { useState } from 'react'
import { SmallButton } from '#design/button/button.tsx'
import { Skeleton } from '#design/indicators/skeleton.tsx'
import { MwStack } from '#design/layout/stacks.tsx'
import { Callout, MwCalloutActions, MwCalloutDescription, MwCalloutTitle } from '#design/notices/callout.tsx'
import { SettingsGroup } from '#src/forms/setting-rows/settings-group.tsx'
import { SettingsSwitchRow } from '#src/forms/setting-rows/settings-rows.tsx'
import { AutoTopUpDialog } from '../credits/auto-top-up-dialog.tsx'
import { type TopUp, topUpWords } from '../credits/auto-top-up.ts'
import { AddWalletCreditsDialog, type AddWay } from './add-wallet-credits-dialog.tsx'
import { SeatPriceLine } from './seat-price-line.tsx'
import { SpendLimitDialog } from './spend-limit-dialog.tsx'
import { WalletBalance } from './wallet-balance.tsx'
import { CreditsAdded, WalletUse } from './wallet-lists.tsx'
import type { WalletModel, WalletUser } from './wallet-model.ts'

type WalletPanelViewProps = {
  /** None while it is read. */
  readonly wallet?: WalletModel
  readonly error?: string
  readonly busy: boolean
  readonly onAdd: (amountMicros: number, way: AddWay) => void
  readonly onTopUp: (topUp: TopUp) => void
  /** Without an amount the person has no limit. */
  readonly onLimit: (userKey: string, limitMicros?: number) => void
  readonly onRetry: () => void
}

/** A shared wallet: what is in it, who filled it and who uses it. */
export function WalletPanelView({ wallet, error, busy, onAdd, onTopUp, onLimit, onRetry }: WalletPanelViewProps) {
  const [dialog, setDialog] = useState<'add' | 'topUp'>()
  const [limited, setLimited] = useState<WalletUser>()
  if (error)
    return (
      <Callout variant="destructive">
        <MwCalloutTitle>Can't show this wallet</MwCalloutTitle>
        <MwCalloutDescription>{error}</MwCalloutDescription>
        <MwCalloutActions>
          <SmallButton onClick={onRetry}>Try again</SmallButton>
        </MwCalloutActions>
      </Callout>
    )
  if (!wallet)
    return (
      <MwStack gap={4} role="status" aria-busy="true" aria-label="Loading the wallet">
        <Skeleton variant="block" />
        <Skeleton variant="card" />
      </MwStack>
    )

  const { kind, business, topUp, seats, plan, adds } = wallet
  const buying = kind !== 'person'
  return (
    <MwStack gap={6} data-setting="wallet">
      <WalletBalance
        wallet={wallet}
        action={
          buying && (
            <SmallButton disabled={busy} onClick={() => setDialog('add')}>
              Add credits
            </SmallButton>
          )
        }
      />
      {buying && (
        <SettingsGroup>
          <SettingsSwitchRow
            id="wallet-auto-top-up"
            label="Auto top-up"
            hint={topUpHint(topUp)}
            checked={topUp?.enabled ?? false}
            onCheckedChange={checked =>
              checked || !topUp ? setDialog('topUp') : onTopUp({ ...topUp, enabled: false })
            }
          />
        </SettingsGroup>
      )}
      {business && seats !== undefined && (
        <SettingsGroup title="Next bill">
          <SeatPriceLine seats={seats} plan={plan} />
        </SettingsGroup>
      )}
      <SettingsGroup title="What came in">
        <CreditsAdded adds={adds} />
      </SettingsGroup>
      <SettingsGroup title={business ? 'Use by member' : 'People'}>
        <WalletUse wallet={wallet} onLimit={kind === 'server' ? setLimited : undefined} />
      </SettingsGroup>
      <AddWalletCreditsDialog
        open={dialog === 'add'}
        name={kind === 'person' ? 'you' : `this ${kind}`}
        onOpenChange={open => setDialog(open ? 'add' : undefined)}
        onAdd={onAdd}
      />
      <AutoTopUpDialog
        open={dialog === 'topUp'}
        current={topUp}
        onOpenChange={open => setDialog(open ? 'topUp' : undefined)}
        onSave={next => {
          setDialog(undefined)
          onTopUp(next)
        }}
      />
      {limited && (
        <SpendLimitDialog
          name={limited.name}
          hint={spendLimitHint(business)}
          onClose={() => setLimited(undefined)}
          onSave={limitMicros => onLimit(limited.key, limitMicros)}
        />
      )}
    </MwStack>
  )
}

const topUpHint = (topUp: TopUp | undefined) =>
  topUp?.enabled
    ? topUpWords(topUp, ' from your card')
    : (topUp?.offReason ?? 'Off. Turn it on to add credits from your card when this wallet runs low.')

const spendLimitHint = (business: boolean) =>
  `How much they can draw from this wallet each month. ${
    business
      ? "At the limit, their bots stop until it's raised or the month ends."
      : 'Past it, the next wallet in line pays for them.'
  }`
