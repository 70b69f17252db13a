import * as stylex from '@stylexjs/stylex'
import { useMemo, useState } from 'react'
import { LinkButton } from '#design/button/link-button.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { Text } from '#design/type/text.tsx'
import { accountRecords } from '#modules/account/records.ts'
import { modelRecords } from '#modules/model/records.ts'
import { currentProfileId, failureMessage } from '#src/backend/backend.ts'
import { useNativeView } from '#src/backend/modules/native-view.ts'
import { settleCommand } from '#src/backend/modules/settle-command.ts'
import { FormError } from '#src/forms/form-notes.tsx'
import { SettingsGroup } from '#src/forms/setting-rows/settings-group.tsx'
import { useBusy } from '#src/forms/use-busy.ts'
import { toShownModel } from '#src/models/shown-model.ts'
import { useRecords } from '#src/records/records-binding.tsx'
import { ModelKeySetting } from '../wallet/model-key-setting.tsx'
import { ModelCatalogSetting } from './model-catalog-setting.tsx'
import { modelConnections } from './model-groups.ts'
import { ProjectDefaultsSetting } from './project-defaults-setting.tsx'

const NONE: readonly never[] = []

/** Which models the person's bots may use, and what new projects start with. */
export function ModelsPage() {
  const id = currentProfileId()
  const catalog = useNativeView(modelRecords, 'list', { placeId: 'everywhere' })
  const account = useNativeView(accountRecords, 'get', id === undefined ? undefined : { id })
  const models = useMemo(() => catalog.data?.map(toShownModel), [catalog.data])
  const retry = () => void Promise.allSettled([catalog.refresh(), account.refresh()])

  if (!models || !account.data || id === undefined) {
    if (!catalog.error && !account.error) return <Text role="status">Loading the models…</Text>
    return (
      <Text as="p" role="alert">
        Couldn't load models. <LinkButton onClick={retry}>Retry</LinkButton>
      </Text>
    )
  }
  return (
    <>
      <ProjectDefaultsSetting models={models} />
      <ModelKeySetting />
      <AvailableModels
        id={id}
        models={models}
        stored={account.data.hiddenBotModels ?? NONE}
        onSaved={account.refresh}
      />
    </>
  )
}

type AvailableModelsProps = {
  readonly id: string
  readonly models: readonly ReturnType<typeof toShownModel>[]
  /** Ids of the models that are turned off. */
  readonly stored: readonly string[]
  readonly onSaved: () => Promise<void>
}

function AvailableModels({ id, models, stored, onSaved }: AvailableModelsProps) {
  const { commands } = useRecords(accountRecords)
  /** Chosen, but not stored yet. */
  const [pending, setPending] = useState<readonly string[]>()
  const [error, setError] = useState('')
  const [isSaving, save] = useBusy(async (hidden: readonly string[]) => {
    if (models.every(model => hidden.includes(model.id))) {
      setError('Keep at least one model selected.')
      return
    }
    setPending(hidden)
    setError('')
    try {
      await settleCommand(commands.setProfile({ id, hiddenBotModels: [...hidden] }, { direct: true }))
      await onSaved()
      setPending(undefined)
    } catch (failure) {
      setError(failureMessage(failure, "Couldn't save models. Your changes are still here."))
    }
  })
  return (
    <SettingsGroup
      id="models"
      title="Available models"
      description="Models your bots can use. They start selected; each bot chooses automatically based on its job. Change its routing or choose a model from its profile."
    >
      <MwStack gap={4}>
        {error && (
          <MwRow gap={2}>
            <FormError>{error}</FormError>
            {pending && (
              <LinkButton disabled={isSaving} onClick={() => void save(pending)}>
                Retry
              </LinkButton>
            )}
          </MwRow>
        )}
        <MwStack as="fieldset" disabled={isSaving} {...stylex.props(styles.plain)}>
          <ModelCatalogSetting
            models={models}
            connections={modelConnections(models)}
            hidden={pending ?? stored}
            onHiddenChange={hidden => void save(hidden)}
          />
        </MwStack>
      </MwStack>
    </SettingsGroup>
  )
}

const styles = stylex.create({ plain: { borderStyle: 'none', padding: 0 } })
