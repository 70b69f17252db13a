import { type SubmitEvent, useState } from 'react'
import { MwButtonSpinner } from '#design/button/button-spinner.tsx'
import { OutlineButton } from '#design/button/button.tsx'
import { Input } from '#design/fields/input.tsx'
import {
  MwSettingRowControl,
  MwSettingRowDescription,
  MwSettingRowLabel,
  SettingRow,
} from '#design/fields/setting-row.tsx'
import { MwRow } from '#design/layout/stacks.tsx'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { modelRecords } from '#modules/model/records.ts'
import { failureMessage } from '#src/backend/failure-message.ts'
import { useNativeView } from '#src/backend/modules/native-view.ts'
import { SettingsGroup } from '#src/forms/setting-rows/settings-group.tsx'
import { SubmitButton } from '#src/forms/submit-button.tsx'
import { useBusy } from '#src/forms/use-busy.ts'
import { formatShortDateYear } from '#src/lib/time/format-time.ts'
import type { CommandResult } from '#src/records/commands/commands.ts'
import { useRecords } from '#src/records/records-binding.tsx'

/** What keys of Anthropic begin with. */
const KEY_PREFIX = 'sk-ant-'

type OwnModelKeySettingProps = {
  /** A wallet, or a person. */
  readonly placeId: string
  /** Such as "you pay for". */
  readonly whose: string
}

/** Lets a place's bots run on a model key of its own. */
export function OwnModelKeySetting({ placeId, whose }: OwnModelKeySettingProps) {
  const [key, setKey] = useState('')
  const { commands } = useRecords(modelRecords)
  const status = useNativeView(modelRecords, 'status', { placeId })
  const [isBusy, change] = useBusy(async (result: Promise<CommandResult>, done: string) => {
    const settled = await result
    if (!settled.ok) {
      defaultToaster.error(failureMessage(settled.error))
      return
    }
    setKey('')
    defaultToaster.success(done)
    await status.refresh()
  })

  const typed = key.trim()
  const add = (event: SubmitEvent) => {
    event.preventDefault()
    if (!typed || isBusy) return
    const { result } = commands.set({ placeId, provider: 'anthropic', key: typed })
    void change(result, 'Key added. Your next turn runs on it.')
  }
  const remove = () => {
    const { result } = commands.clear({ placeId }, { direct: true })
    void change(result, 'Key removed. Bots run on credits again.')
  }

  const { data: known, error } = status
  const hint = `Starts with ${KEY_PREFIX}. harborloom checks it with Anthropic before saving it.`
  return (
    <SettingsGroup
      title="Your own model key"
      description={`Bots ${whose} run Anthropic models on this key, so their AI isn't charged here. Sandbox time and hosting still use credits.`}
    >
      <SettingRow data-setting="model-key">
        <MwSettingRowLabel>Anthropic key</MwSettingRowLabel>
        <MwSettingRowDescription>
          {known
            ? `Ends in ${known.hint}. Added ${formatShortDateYear(Date.parse(known.setAt))}.`
            : error
              ? failureMessage(error, 'Couldn’t look up the key.')
              : hint}
        </MwSettingRowDescription>
        <MwSettingRowControl>
          {known ? (
            <OutlineButton disabled={isBusy} aria-busy={isBusy} data-agent-confirm="Removes this key" onClick={remove}>
              <MwButtonSpinner />
              Remove
            </OutlineButton>
          ) : (
            <MwRow as="form" wrap={false} onSubmit={add}>
              <Input
                id="model-key-input"
                type="password"
                autoComplete="off"
                spellCheck={false}
                placeholder={`${KEY_PREFIX}…`}
                value={key}
                onValueChange={setKey}
              />
              <SubmitButton busy={isBusy} disabled={!typed} data-agent-confirm="Lets the bots here spend with this key">
                Add
              </SubmitButton>
            </MwRow>
          )}
        </MwSettingRowControl>
      </SettingRow>
    </SettingsGroup>
  )
}
