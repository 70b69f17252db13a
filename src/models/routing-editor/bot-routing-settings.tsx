import { useState } from 'react'
import { LinkButton } from '#design/button/link-button.tsx'
import { MwStack } from '#design/layout/stacks.tsx'
import { Text } from '#design/type/text.tsx'
import { accountRecords } from '#modules/account/records.ts'
import { botRecords } from '#modules/bot/records.ts'
import { currentProfileId } from '#src/backend/backend.ts'
import { useNativeView } from '#src/backend/modules/native-view.ts'
import { settleCommand } from '#src/backend/modules/settle-command.ts'
import { useRecords } from '#src/records/records-binding.tsx'
import { ModelSaveField } from '../picker/model-save-field.tsx'
import type { RoutingOption } from '../picker/routing-option.ts'
import { matchModelsToInstructions, previewRouting } from '../routing/routing-aids.ts'
import {
  fitRoutingToModels,
  type RoutingChoice,
  routingFromWire,
  routingOptionId,
  routingOptionPreset,
  routingOptions,
  routingWireForm,
} from '../routing/routing-choice.ts'
import { routingPreset } from '../routing/routing-presets.ts'
import type { ShownModel } from '../shown-model.ts'
import { CustomRoutingEditor } from './custom-routing-editor.tsx'

type BotRoutingSettingsProps = {
  readonly bot: { readonly id: string; readonly name: string; readonly model?: string | undefined }
  readonly models: readonly ShownModel[]
  readonly onSaved?: () => void
}

const CUSTOM = routingOptionId('custom')

/** Lets a bot's maker choose what it runs on. */
export function BotRoutingSettings({ bot, models, onSaved }: BotRoutingSettingsProps) {
  const { id, name } = bot
  const me = currentProfileId()
  const stored = useNativeView(botRecords, 'get', { id })
  const account = useNativeView(accountRecords, 'get', me === undefined ? undefined : { id: me })
  const { update } = useRecords(botRecords).commands
  /** The option that is being edited. */
  const [edited, setEdited] = useState<string>()

  const hidden = account.data?.hiddenBotModels ?? []
  const available = models.filter(model => !hidden.includes(model.id))
  const choice = routingFromWire(stored.data?.routing, available)
  const value = choice ? routingOptionId(choice.preset) : (stored.data?.model ?? bot.model ?? null)
  const custom = choice?.preset === 'custom' ? choice : routingPreset('balanced', available)

  const save = async (fields: Omit<Parameters<typeof update>[0], 'id'>) => {
    await settleCommand(update({ id, ...fields }, { direct: true }))
    await stored.refresh()
    onSaved?.()
  }
  const saveRouting = (routing: RoutingChoice) => save({ routing: routingWireForm(routing) })
  const saveValue = (chosen: string | null) => {
    const preset = routingOptionPreset(chosen)
    if (chosen !== null && !preset) return save({ model: chosen })
    return saveRouting(routingPreset(preset === undefined || preset === 'custom' ? 'balanced' : preset, available))
  }
  const options = routingOptions.map(({ preset, label, description }): RoutingOption => ({
    value: routingOptionId(preset),
    name: label,
    description,
    editable: preset === 'custom',
    policy: preset === 'custom' ? custom : routingPreset(preset, available),
  }))
  const isFailed = stored.error !== undefined && !stored.data
  return (
    <MwStack gap={2}>
      <ModelSaveField
        key={`${id} ${value}`}
        models={models}
        hidden={hidden}
        value={value}
        disabled={!stored.data && !isFailed}
        routing={{ options, onEdit: setEdited }}
        onSave={saveValue}
      />
      {isFailed && (
        <Text as="p" role="alert">
          Couldn't load routing. <LinkButton onClick={() => void stored.refresh()}>Retry</LinkButton>
        </Text>
      )}
      {edited !== undefined && (
        <CustomRoutingEditor
          name={name}
          models={available}
          policy={fitRoutingToModels(
            routingOptionPreset(edited) === 'balanced' ? routingPreset('balanced', available) : custom,
            available.map(model => model.id),
          )}
          activate={edited !== CUSTOM || value !== CUSTOM}
          onSave={saveRouting}
          onGenerate={async (current, instructions) => ({
            policy: await matchModelsToInstructions(current, instructions, available),
          })}
          onPreview={(current, example) => previewRouting(current, example, available)}
          onClose={() => setEdited(undefined)}
        />
      )}
    </MwStack>
  )
}
