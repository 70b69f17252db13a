import { useMemo } from 'react'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { billingRecords } from '#modules/billing/records.ts'
import { capabilityRecords } from '#modules/capability/records.ts'
import { currentProfileId, failureMessage } from '#src/backend/backend.ts'
import { useNativeView } from '#src/backend/modules/native-view.ts'
import { settleCommand } from '#src/backend/modules/settle-command.ts'
import { useBusy } from '#src/forms/use-busy.ts'
import { errorCodeOf } from '#src/lib/error-code.ts'
import { useKeyed } from '#src/lib/kept-keys.ts'
import { useNames } from '#src/places/directory/use-names.ts'
import { useRecords } from '#src/records/records-binding.tsx'
import { billingReturnUrl, openPaymentPage } from '../billing/payment-page.ts'
import { usePaymentWatch } from '../billing/use-payment-watch.ts'
import { walletKindOf } from '../billing/wallet-id.ts'
import { type TopUp, topUpTerms } from '../credits/auto-top-up.ts'
import type { AddWay } from './add-wallet-credits-dialog.tsx'
import { ModelKeySetting } from './model-key-setting.tsx'
import { walletModel } from './wallet-model.ts'
import { WalletPanelView } from './wallet-panel-view.tsx'

const UNREADABLE = "harborloom can't show this wallet right now."
const SPENDING = 'can_spend_server_credits'

/** A payment that waited for a connection would surprise whoever asked for it. */
const NOW = { direct: true }

/** The wallet of a server, a project or a bot, and all that people do with it. */
export function WalletPanel({ walletId }: { readonly walletId: string }) {
  const userId = currentProfileId() ?? ''
  const { commands } = useRecords(billingRecords)
  const keyed = useKeyed()
  const rights = useRecords(capabilityRecords).commands
  const { data, status, error, refresh } = useNativeView(billingRecords, 'walletStatus', { walletId })
  usePaymentWatch(() => void refresh())

  const nameOf = useNames(data ? peopleOf(data) : [])
  const wallet = useMemo(() => data && walletModel(data, nameOf), [data, nameOf])

  const run = async (step: () => Promise<unknown>) => {
    try {
      await step()
      await refresh()
    } catch (failure) {
      defaultToaster.error(failureMessage(failure))
    }
  }
  /** What is set meanwhile, such as a limit, has left its dialog already. */
  const [isPaying, pay] = useBusy(run)

  const buy = async (amountMicros: number, saveCard?: true) => {
    const purchase = {
      userId,
      payer: walletId,
      amountMicros,
      returnUrl: billingReturnUrl(),
      ...(saveCard && { saveCard }),
    }
    const order = (requestId: string) => settleCommand(commands.buyCredits(purchase, { ...NOW, requestId }))
    openPaymentPage((await keyed('buy', order, { sent: purchase })).url)
  }
  const move = async (amountMicros: number) => {
    const input = { from: userId, to: walletId, amountMicros }
    const send = (transferId: string) =>
      settleCommand(commands.moveCredits({ ...input, transferId }, { ...NOW, requestId: transferId }))
    const shows = (transferId: string) => data?.adds.some(({ eventId }) => eventId === transferId) ?? false
    await keyed('move', send, { sent: input, shows })
    defaultToaster.success('Credits moved.')
  }
  const add = (amountMicros: number, way: AddWay) =>
    void pay(() => (way === 'buy' ? buy(amountMicros) : move(amountMicros)))

  const saveTopUp = async (topUp: TopUp) => {
    try {
      await settleCommand(commands.setAutoTopUp({ userId, payer: walletId, ...topUpTerms(topUp) }, NOW))
    } catch (failure) {
      if (errorCodeOf(failure) !== 'NEEDS_SAVED_CARD') throw failure
      // Paying for one top-up saves the card.
      await buy(topUp.amountMicros, true)
    }
  }

  const limit = async (subject: string, monthlyLimitMicros?: number) => {
    const right = { scopeId: walletId, object: walletId, relation: SPENDING, subject }
    if (monthlyLimitMicros === undefined) await settleCommand(rights.revoke(right, NOW))
    else await settleCommand(rights.grant({ ...right, context: { monthlyLimitMicros } }, NOW))
  }

  return (
    <>
      <WalletPanelView
        wallet={wallet}
        error={status === 'error' && !data ? failureMessage(error, UNREADABLE) : undefined}
        busy={isPaying}
        onAdd={add}
        onTopUp={topUp => void run(() => saveTopUp(topUp))}
        onLimit={(subject, limitMicros) => void run(() => limit(subject, limitMicros))}
        onRetry={() => void refresh()}
      />
      {data && walletKindOf(walletId) === 'server' && <ModelKeySetting walletId={walletId} />}
    </>
  )
}

type People = {
  readonly adds: readonly { readonly by: string }[]
  readonly standing: { readonly byPerson?: readonly { readonly person: string }[] } | null
}
const peopleOf = ({ adds, standing }: People) => [
  ...adds.map(({ by }) => by),
  ...(standing?.byPerson ?? []).map(({ person }) => person),
]
