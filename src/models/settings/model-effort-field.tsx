import * as stylex from '@stylexjs/stylex'
import { useState } from 'react'
import { MwIcon } from '#design/icons/icon.tsx'
import { MwSelectContent, MwSelectGroupLabel, MwSelectItem, MwSelectTrigger, Select } from '#design/choices/select.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { colorTokens } from '#design/tokens/tokens.stylex.ts'
import { Text } from '#design/type/text.tsx'
import { SelectGroup } from '#kit/menus/select/select-parts.tsx'
import { saveFailureText } from '#src/backend/failure-message.ts'
import { FormError } from '#src/forms/form-notes.tsx'
import { useBusy } from '#src/forms/use-busy.ts'
import { makerLabel } from '../makers/model-makers.ts'
import { ProviderMark } from '../makers/provider-mark.tsx'
import type { ShownModel } from '../shown-model.ts'

/** Stands for nothing chosen here. */
const defaultChoice = '__default__'

type ModelEffortFieldProps = {
  readonly id: string
  /** What screen readers call it. */
  readonly name: string
  readonly value: string | null
  readonly disabled?: boolean
  /** Null takes the choice back. */
  readonly onSave: (value: string | null) => Promise<void>
} & (
  | { readonly kind?: 'model'; readonly options: readonly ShownModel[] }
  | { readonly kind: 'effort'; readonly options: readonly Pick<ShownModel, 'id' | 'name'>[] }
)

/** Chooses a model or an effort, and saves it at once. */
export function ModelEffortField(props: ModelEffortFieldProps) {
  const { id, name, value, disabled = false, onSave, options } = props
  const isModel = props.kind !== 'effort'
  const [shown, setShown] = useState(value ?? defaultChoice)
  const [outcome, setOutcome] = useState<'saved' | { readonly error: string }>()
  const [known, setKnown] = useState(value)
  if (value !== known) {
    const next = value ?? defaultChoice
    setKnown(value)
    setShown(next)
    // It is what was just chosen here, unless somebody else has changed it.
    if (next !== shown) setOutcome(undefined)
  }

  const [isSaving, save] = useBusy(async (next: string) => {
    const before = shown
    setShown(next)
    setOutcome(undefined)
    try {
      await onSave(next === defaultChoice ? null : next)
      setOutcome('saved')
    } catch (error) {
      setShown(now => (now === next ? before : now)) // somebody else may have chosen since
      setOutcome({ error: saveFailureText(error) })
    }
  })
  const isGone = value !== null && !options.some(option => option.id === value)
  return (
    <MwStack gap={1} data-follow-ignore="">
      <MwRow wrap={false}>
        <Select
          value={shown}
          onValueChange={next => next !== null && next !== shown && void save(next)}
          disabled={disabled || isSaving}
        >
          <MwSelectTrigger id={id} aria-label={name} />
          <MwSelectContent>
            <MwSelectItem value={defaultChoice}>{isModel ? 'Automatic' : 'Default'}</MwSelectItem>
            {isGone && <MwSelectItem value={value}>{value.slice(value.lastIndexOf('/') + 1)}</MwSelectItem>}
            {props.kind === 'effort' ? itemsOf(options) : groupsOf(props.options)}
          </MwSelectContent>
        </Select>
        {outcome === 'saved' && (
          <Text role="status" variant="caption" {...stylex.props(styles.saved)}>
            <MwIcon name="check" size="small" weight="bold" />
            Saved
          </Text>
        )}
      </MwRow>
      {typeof outcome === 'object' && <FormError>{outcome.error}</FormError>}
    </MwStack>
  )
}

/** The select reads its items from what is inside it, so they don't hide in a component. */
const groupsOf = (models: readonly ShownModel[]) =>
  Array.from(
    Map.groupBy(models, ({ provider }) => provider),
    ([provider, made]) => (
      <SelectGroup key={provider}>
        <MwSelectGroupLabel>
          <ProviderMark provider={provider} small /> {makerLabel(provider)}
        </MwSelectGroupLabel>
        {itemsOf(made)}
      </SelectGroup>
    ),
  )

const itemsOf = (options: readonly Pick<ShownModel, 'id' | 'name'>[]) =>
  options.map(({ id, name }) => (
    <MwSelectItem key={id} value={id}>
      {name}
    </MwSelectItem>
  ))

const styles = stylex.create({
  saved: { alignItems: 'center', color: colorTokens.textSuccess, display: 'inline-flex', gap: '0.25rem' },
})
