import { Meter, MwMeterIndicator, MwMeterTrack } from '#design/indicators/meter.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { Meta, Text } from '#design/type/text.tsx'
import { FormHint } from '#src/forms/form-notes.tsx'
import { formatLongDate } from '#src/lib/time/format-time.ts'
import { formatMicros } from '../billing/money.ts'
import { balanceState, type PlanBalance } from './plan-balance.ts'

const TONES = { out: 'destructive', low: 'warning', ok: undefined } as const

/** How much is left of what the person may use. */
export function CreditsMeter({ balance }: { readonly balance: PlanBalance }) {
  const { includedMicros, usedMicros, leftMicros, kind } = balance
  const isStarter = kind === 'starter'
  const state = balanceState(balance)
  const used = `${formatMicros(usedMicros)} of ${formatMicros(includedMicros)} used`
  return (
    <MwStack gap={2} data-state={state}>
      <MwRow justify="between" align="baseline" gap={2}>
        <Text variant="title">
          {formatMicros(leftMicros)} of {isStarter ? 'starter credit' : 'credits'} left
        </Text>
        <Meta>{used}</Meta>
      </MwRow>
      <Meter
        aria-label={isStarter ? 'Starter credit used' : 'Credits used this month'}
        aria-valuetext={used}
        max={Math.max(includedMicros, 1)}
        value={Math.min(usedMicros, includedMicros)}
      >
        <MwMeterTrack>
          <MwMeterIndicator tone={TONES[state]} />
        </MwMeterTrack>
      </Meter>
      <FormHint>{resetWords(balance)} Credits pay for AI at each model's list price, plus 10%.</FormHint>
    </MwStack>
  )
}

function resetWords({ kind, resetsAt }: PlanBalance): string {
  if (kind === 'starter') return "It was given once and doesn't refill."
  if (kind === 'bought') return ''
  return `${resetsAt === undefined ? '' : `Resets ${formatLongDate(resetsAt)}. `}Unused credits don't carry over.`
}
