import { useState } from 'react'
import { SmallButton } from '#design/button/button.tsx'
import { OptionSelect } from '#design/choices/option-select.tsx'
import { useNow } from '#src/backend/backend.ts'
import { SettingsActionRow, SettingsRow } from '#src/forms/setting-rows/settings-rows.tsx'
import { formatShortDateTime } from '#src/lib/time/format-time.ts'
import type { PauseHours } from './use-member-commands.ts'

const CLOCK_MS = 30_000
/** A pause without an end is stored as one that ends in the far future. */
const ENDLESS_MS = 365 * 24 * 3_600_000

const CHOICES = [
  { value: '1', label: 'For 1 hour', hours: 1 },
  { value: '6', label: 'For 6 hours', hours: 6 },
  { value: '24', label: 'For 24 hours', hours: 24 },
  { value: 'forever', label: 'Until I turn it back on', hours: null },
] as const

type PauseJoinsSettingProps = {
  /** Milliseconds. */
  readonly pausedUntil?: number
  /** 0 resumes, null pauses until then. */
  readonly onPause: (hours: PauseHours) => void
}

export function PauseJoinsSetting({ pausedUntil, onPause }: PauseJoinsSettingProps) {
  const now = useNow(CLOCK_MS, pausedUntil !== undefined)
  const [chosen, setChosen] = useState<(typeof CHOICES)[number]['value']>('1')
  if (pausedUntil !== undefined && pausedUntil > now) {
    const end = pausedUntil - now > ENDLESS_MS ? 'someone turns it back on' : formatShortDateTime(pausedUntil)
    return (
      <SettingsActionRow
        id="server-joins"
        label="Joins are paused"
        hint={`Nobody new can join until ${end}.`}
        action="Turn joins back on"
        onClick={() => onPause(0)}
      />
    )
  }
  const choice = CHOICES.find(({ value }) => value === chosen) ?? CHOICES[0]
  return (
    <SettingsRow
      id="server-joins"
      label="Pause joins"
      hint="For a raid: nobody new gets in by invite. People already here stay."
    >
      <OptionSelect label="How long" options={CHOICES} value={chosen} onChoose={setChosen} />
      <SmallButton
        data-agent-confirm="Stops new people joining this server for a while"
        onClick={() => onPause(choice.hours)}
      >
        Pause
      </SmallButton>
    </SettingsRow>
  )
}
