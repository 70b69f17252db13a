import type { ReactNode } from 'react'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { Meta, Note, Text } from '#design/type/text.tsx'
import { formatBalance, formatMicros } from '../billing/money.ts'
import { walletOwnerWords } from '../billing/wallet-id.ts'
import type { WalletModel } from './wallet-model.ts'

type WalletBalanceProps = {
  readonly wallet: Pick<WalletModel, 'kind' | 'balanceMicros' | 'pendingMicros' | 'business'>
  /** Beside the balance. */
  readonly action?: ReactNode
}

export function WalletBalance({ wallet, action }: WalletBalanceProps) {
  const { kind, balanceMicros: balance, pendingMicros, business } = wallet
  if (balance === null)
    return <Note>harborloom can't read this wallet's balance right now. Try again in a few minutes.</Note>
  return (
    <MwStack gap={1} data-state={balance < 0 ? 'owes' : balance === 0 ? 'empty' : 'ok'}>
      <MwRow justify="between" gap={2} wrap={false}>
        <Text variant="title">
          {formatBalance(balance)} in {walletOwnerWords(kind)} wallet
        </Text>
        {action}
      </MwRow>
      {balance < 0 && (
        <Line>
          This wallet owes {formatMicros(-balance)} from use after it ran out. The next credits added settle that first.
        </Line>
      )}
      {balance === 0 && (
        <Line>
          {business
            ? 'Empty. Bots here stop until a billing admin adds credits.'
            : "Empty. When it's empty, the next wallet in line pays, and then the person who asked."}
        </Line>
      )}
      {pendingMicros > 0 && (
        <Line>{formatMicros(pendingMicros)} more is on hold and can be used once the wait ends.</Line>
      )}
    </MwStack>
  )
}

const Line = ({ children }: { readonly children: ReactNode }) => <Meta as="p">{children}</Meta>
