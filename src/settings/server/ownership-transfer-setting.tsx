import { useState } from 'react'
import { SmallButton } from '#design/button/button.tsx'
import { OptionSelect } from '#design/choices/option-select.tsx'
import { SettingsActionRow, SettingsRow } from '#src/forms/setting-rows/settings-rows.tsx'
import { formatShortDate } from '#src/lib/time/format-time.ts'

export type OwnershipTransferProps = {
  /** Who could own the server. */
  readonly candidates: readonly { readonly id: string; readonly name: string }[]
  /** Who hasn't answered yet, and until when they can, in milliseconds. */
  readonly offeredTo?: { readonly name: string; readonly until: number }
  readonly onOffer: (id: string) => void
  readonly onWithdraw: () => void
}

export function OwnershipTransferSetting({ candidates, offeredTo, onOffer, onWithdraw }: OwnershipTransferProps) {
  const [picked, setPicked] = useState<string>()
  if (offeredTo)
    return (
      <SettingsActionRow
        id="server-transfer"
        label={`Offered to ${offeredTo.name}`}
        hint={`They have until ${formatShortDate(offeredTo.until)} to say yes. Nothing changes until they do.`}
        action="Withdraw"
        onClick={onWithdraw}
      />
    )

  const chosen = candidates.find(({ id }) => id === picked)
  const isEmpty = candidates.length === 0
  return (
    <SettingsRow
      id="server-transfer"
      label="Transfer ownership"
      hint="Hand this server to someone here. They say yes first, and you stay on as an admin. Their account pays for the server's bots after that."
    >
      <OptionSelect
        label="New owner"
        placeholder={isEmpty ? 'Nobody to pick' : 'Choose someone'}
        options={candidates.map(({ id, name }) => ({ value: id, label: name }))}
        value={chosen?.id ?? null}
        disabled={isEmpty}
        onChoose={setPicked}
      />
      <SmallButton
        disabled={!chosen}
        data-agent-confirm={`Offers this server to ${chosen?.name ?? 'someone'}`}
        onClick={() => chosen && onOffer(chosen.id)}
      >
        Offer
      </SmallButton>
    </SettingsRow>
  )
}
