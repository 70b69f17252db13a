import { SmallButton } from '#design/button/button.tsx'
import {
  MwSettingRowControl,
  MwSettingRowDescription,
  MwSettingRowLabel,
  SettingRow,
} from '#design/fields/setting-row.tsx'
import { SettingsGroup } from '#src/forms/setting-rows/settings-group.tsx'
import { SettingsSwitchRow } from '#src/forms/setting-rows/settings-rows.tsx'
import { formatMicros } from '../billing/money.ts'
import { type TopUp, topUpWords } from './auto-top-up.ts'

type MoreCreditsProps = {
  readonly topUp?: TopUp
  readonly busy: boolean
  readonly onBuy: () => void
  /** Without terms it asks for them. */
  readonly onTopUp: (topUp?: TopUp) => void
}

/** Ways to have more credits than the plan gives. */
export const MoreCredits = ({ topUp, busy, onBuy, onTopUp }: MoreCreditsProps) => (
  <section aria-label="More credits">
    <SettingsGroup>
      <SettingRow>
        <MwSettingRowLabel>Need more before the reset?</MwSettingRowLabel>
        <MwSettingRowDescription>Buy credits from $20. They last 12 months.</MwSettingRowDescription>
        <MwSettingRowControl short kind="action">
          <SmallButton disabled={busy} onClick={onBuy}>
            Add credits
          </SmallButton>
        </MwSettingRowControl>
      </SettingRow>
      <SettingsSwitchRow
        id="auto-top-up"
        label="Auto top-up"
        hint={hintOf(topUp)}
        checked={topUp?.enabled ?? false}
        onCheckedChange={checked => (checked || !topUp ? onTopUp() : onTopUp({ ...topUp, enabled: false }))}
      />
    </SettingsGroup>
  </section>
)

function hintOf(topUp: TopUp | undefined): string {
  if (!topUp?.enabled) return topUp?.offReason ?? 'Off. Turn it on to add credits when the balance runs low.'
  const charged = topUp.chargedThisMonthMicros
  return topUpWords(topUp) + (charged ? ` ${formatMicros(charged)} added this month.` : '')
}
