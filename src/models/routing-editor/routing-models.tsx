import * as stylex from '@stylexjs/stylex'
import { useId } from 'react'
import { OutlineButton, QuietButton } from '#design/button/button.tsx'
import { Checkbox, MwCheckboxIndicator } from '#design/choices/checkbox.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { hairlines } from '#design/styles/hairlines.ts'
import { cornerTokens, spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { Label } from '#design/type/label.tsx'
import { Meta, Text } from '#design/type/text.tsx'
import { ComboboxRoot, ComboboxTrigger } from '#kit/collections/combobox/combobox-parts.tsx'
import { FormHint } from '#src/forms/form-notes.tsx'
import { SearchBox } from '#src/forms/search-box.tsx'
import { makerLabel } from '../makers/model-makers.ts'
import { fullModelName, ModelLabel } from '../picker/model-label.tsx'
import { ModelList, ModelListItem } from '../picker/model-list.tsx'
import { fittingFallback, type RoutingChoice } from '../routing/routing-choice.ts'
import type { ShownModel } from '../shown-model.ts'

type RoutingModelsProps = {
  readonly models: readonly ShownModel[]
  readonly choice: RoutingChoice
  readonly search: string
  readonly onSearch: (text: string) => void
  readonly onEdit: (fields: Partial<RoutingChoice>) => void
}

/** Chooses the models that a routing may pick from. */
export function RoutingModels({ models, choice, search, onSearch, onEdit }: RoutingModelsProps) {
  const { candidates, fallback } = choice
  const select = (ids: readonly string[]) => onEdit({ candidates: ids, fallback: fittingFallback(fallback, ids) })
  const wanted = search.toLowerCase()
  const found = models.filter(({ id, name }) => `${name} ${id}`.toLowerCase().includes(wanted))
  const selected = models.filter(({ id }) => candidates.includes(id))
  return (
    <MwStack as="section" gap={2} aria-label="Choose routing models">
      <MwRow justify="between">
        <MwRow gap={2} align="baseline">
          <Text as="h3" variant="formLabel">
            Models
          </Text>
          <Meta>{`${selected.length} selected`}</Meta>
        </MwRow>
        <MwRow gap={1}>
          <QuietButton onClick={() => select(models.map(({ id }) => id))}>Select all</QuietButton>
          <QuietButton onClick={() => select([])}>Clear selection</QuietButton>
        </MwRow>
      </MwRow>
      <SearchBox label="Search routing models" placeholder="Search models" value={search} onValueChange={onSearch} />
      <ul {...stylex.props(hairlines.around, styles.list)}>
        {found.map(model => (
          <ModelChoice
            key={model.id}
            model={model}
            checked={candidates.includes(model.id)}
            onCheck={isOn =>
              select(isOn ? [...candidates, model.id] : candidates.filter(candidate => candidate !== model.id))
            }
          />
        ))}
      </ul>
    </MwStack>
  )
}

type ModelChoiceProps = {
  readonly model: ShownModel
  readonly checked: boolean
  readonly onCheck: (isOn: boolean) => void
}

function ModelChoice({ model, checked, onCheck }: ModelChoiceProps) {
  const id = useId()
  const gateway = makerLabel(model.gateway ?? 'cloudflare')
  return (
    <li {...stylex.props(styles.row)}>
      <Checkbox
        id={id}
        aria-label={`Use ${model.name} through ${gateway}`}
        checked={checked}
        onCheckedChange={next => onCheck(next === true)}
      >
        <MwCheckboxIndicator />
      </Checkbox>
      <label htmlFor={id} {...stylex.props(styles.label)}>
        <ModelLabel model={model} className={name} />
        <Meta>{gateway}</Meta>
      </label>
    </li>
  )
}

type FallbackModelProps = {
  readonly models: readonly ShownModel[]
  readonly value: string
  readonly disabled: boolean
  readonly onChange: (id: string) => void
}

/** Chooses what runs when a routing can't decide. */
export function FallbackModel({ models, value, disabled, onChange }: FallbackModelProps) {
  const id = useId()
  const chosen = models.find(model => model.id === value)
  return (
    <MwStack gap={1}>
      <Label htmlFor={id}>Fallback model</Label>
      <ComboboxRoot
        value={chosen ? value : null}
        onValueChange={next => next !== null && onChange(next)}
        filter={({ value: known, label }, query) =>
          `${label} ${String(known)}`.toLowerCase().includes(query.trim().toLowerCase())
        }
        autoHighlight="always"
        disabled={disabled || models.length === 0}
      >
        <ComboboxTrigger id={id} render={<OutlineButton {...stylex.props(styles.trigger)} />}>
          {chosen ? <ModelLabel model={chosen} /> : <span>Choose a selected model</span>}
          <MwIcon name="chevronUpDown" size="small" />
        </ComboboxTrigger>
        <ModelList label="Search fallback models" placeholder="Search models" empty="No selected model matches.">
          {models.map(model => (
            <ModelListItem key={model.id} value={model.id} label={fullModelName(model)}>
              <ModelLabel model={model} />
            </ModelListItem>
          ))}
        </ModelList>
      </ComboboxRoot>
      <FormHint>Used if automatic selection can't finish.</FormHint>
    </MwStack>
  )
}

const styles = stylex.create({
  list: {
    borderRadius: cornerTokens.cornerMedium,
    listStyle: 'none',
    margin: 0,
    maxHeight: '14rem',
    overflowY: 'auto',
    overscrollBehavior: 'contain',
    padding: spaceTokens.size1,
  },
  row: {
    alignItems: 'center',
    display: 'flex',
    gap: spaceTokens.size2,
    paddingBlock: spaceTokens.size1,
    paddingInline: spaceTokens.size2,
  },
  label: { alignItems: 'center', display: 'flex', flexGrow: 1, gap: spaceTokens.size2, minWidth: 0 },
  name: { flexGrow: 1 },
  trigger: { justifyContent: 'space-between', minWidth: 0, width: '100%' },
})
const { className: name } = stylex.props(styles.name)
