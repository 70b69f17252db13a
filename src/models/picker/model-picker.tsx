import * as stylex from '@stylexjs/stylex'
import { useRef, useState } from 'react'
import { Button } from '#design/button/button.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { surfaceStyles } from '#design/styles/surface-styles.ts'
import { colorTokens, cornerTokens, spaceTokens, strokeTokens } from '#design/tokens/tokens.stylex.ts'
import { Text } from '#design/type/text.tsx'
import {
  ComboboxGroup,
  ComboboxItem,
  ComboboxRoot,
  ComboboxTrigger,
} from '#kit/collections/combobox/combobox-parts.tsx'
import { makerLabel } from '../makers/model-makers.ts'
import { ProviderMark } from '../makers/provider-mark.tsx'
import { groupModelsByMaker, type ShownModel } from '../shown-model.ts'
import { ModelLabel, ModelPolicyLabel } from './model-label.tsx'
import { matchesWords, ModelList, ModelListHeading, ModelListItem } from './model-list.tsx'
import { modelsOfOption, modelValueLabel, offeredOptions, type RoutingOption } from './routing-option.ts'

/** Values of the entries that lead to the routing editor begin so. */
const EDIT = '__edit_routing__/'
const NO_OPTIONS: readonly RoutingOption[] = []

export type ModelPickerProps = {
  /** The trigger's. */
  readonly id?: string
  readonly models: readonly ShownModel[]
  /** A model, a routing option, or null for what is chosen automatically. */
  readonly value: string | null
  readonly onChange: (value: string) => void
  readonly disabled?: boolean
  /** Models that the viewer doesn't want to see. */
  readonly hidden?: readonly string[]
  readonly routing?: {
    readonly options: readonly RoutingOption[]
    /** Gets the id of a routing option. */
    readonly onEdit: (option: string) => void
  }
}

/** Chooses what a bot runs on: one model, or a routing between several. */
export function ModelPicker({ id, models, value, onChange, disabled, hidden = [], routing }: ModelPickerProps) {
  const options = routing?.options ?? NO_OPTIONS
  const [search, setSearch] = useState('')
  /** The option that was pressed; its models are on show. */
  const [pressed, setPressed] = useState<string>()
  const lastChoice = useRef<string>(undefined)
  const optionOf = (wanted: string | null | undefined) => options.find(option => option.value === wanted)
  const visible = models.filter(model => model.id === value || !hidden.includes(model.id))
  const shown = optionOf(pressed ?? value)
  const isEditable = optionOf(value)?.editable ?? false

  const choose = (chosen: string) => {
    if (chosen.startsWith(EDIT)) {
      if (shown) routing?.onEdit(shown.value)
      return
    }
    const option = optionOf(chosen)
    setPressed(option?.value)
    if (option) setSearch('')
    if (!option?.editable && chosen !== value) onChange(chosen)
  }
  return (
    <ComboboxRoot
      value={value}
      onValueChange={next => {
        lastChoice.current = next ?? undefined
      }}
      query={search}
      // The program writes the label of a choice there too.
      onQueryChange={(typed, { reason }) => reason === 'input-change' && setSearch(typed)}
      onOpenChange={(open, details) => {
        if (open) {
          setPressed(undefined)
          setSearch('')
          return
        }
        if (details.reason !== 'item-press') return
        // Who presses what is chosen already changes nothing, but means it all the same.
        const chosen = lastChoice.current ?? value
        lastChoice.current = undefined
        if (chosen === null) return
        choose(chosen)
        if (optionOf(chosen)) details.cancel()
      }}
      filter={matchesWords}
      autoHighlight="always"
      disabled={disabled}
    >
      {isEditable ? (
        <span role="group" aria-label="Model" {...stylex.props(styles.pair)}>
          <Button
            type="button"
            variant="outline"
            aria-label="Routing settings"
            aria-description={modelValueLabel(value, models, options)}
            disabled={disabled}
            className={main}
            onClick={() => value !== null && routing?.onEdit(value)}
          >
            <MwIcon name="route" size="small" />
            {modelValueLabel(value, models, options)}
          </Button>
          <ComboboxTrigger
            id={id}
            aria-label="Change model"
            aria-description={modelValueLabel(value, models, options)}
            render={<Button type="button" variant="outline" size="icon" />}
          >
            <MwIcon name="chevronUpDown" size="small" />
          </ComboboxTrigger>
        </span>
      ) : (
        <ComboboxTrigger
          id={id}
          aria-label="Model"
          aria-description={modelValueLabel(value, models, options)}
          render={<Button type="button" variant="outline" className={only} />}
        >
          {value === null || optionOf(value) ? (
            <span {...stylex.props(styles.shown)}>
              <MwIcon name="route" size="small" />
              {modelValueLabel(value, models, options)}
            </span>
          ) : (
            <ModelLabel model={visible.find(model => model.id === value)} />
          )}
          <MwIcon name="chevronUpDown" size="small" />
        </ComboboxTrigger>
      )}
      <ModelList
        align={isEditable ? 'end' : 'start'}
        label="Search models"
        placeholder={`Search ${visible.length} models`}
        empty="No model matches that."
      >
        {options.length > 0 && <RoutingEntries options={options} models={visible} shown={shown} search={search} />}
        {groupModelsByMaker(visible).map(({ maker, models: made }) => (
          <ComboboxGroup key={maker}>
            <ModelListHeading>
              <ProviderMark provider={maker} small />
              {makerLabel(maker)}
            </ModelListHeading>
            {made.map(model => (
              <ModelListItem key={model.id} value={model.id} label={modelValueLabel(model.id, models)}>
                <span {...stylex.props(styles.name)}>{model.name}</span>
                {model.gateway && (
                  <ProviderMark
                    provider={model.gateway}
                    variant="mark"
                    label={`Through ${makerLabel(model.gateway)}`}
                  />
                )}
              </ModelListItem>
            ))}
          </ComboboxGroup>
        ))}
      </ModelList>
    </ComboboxRoot>
  )
}

type RoutingEntriesProps = {
  readonly options: readonly RoutingOption[]
  readonly models: readonly ShownModel[]
  readonly shown: RoutingOption | undefined
  readonly search: string
}

function RoutingEntries({ options, models, shown, search }: RoutingEntriesProps) {
  const isSearching = search.trim() !== ''
  return (
    <>
      <ComboboxGroup className={choices}>
        {offeredOptions(options).map(option => (
          <ComboboxItem
            key={option.value}
            value={option.value}
            label={option.name}
            keywords={keywordsOf(option, models)}
            data-shown={option === shown ? '' : undefined}
            className={choice}
          >
            <MwIcon name={option.editable ? 'edit' : 'route'} size="small" />
            {option.name}
          </ComboboxItem>
        ))}
      </ComboboxGroup>
      {!isSearching && shown && (
        <ComboboxGroup>
          <ModelListHeading>{`${shown.name} models`}</ModelListHeading>
          <OptionModels option={shown} models={modelsOfOption(shown, models)} />
        </ComboboxGroup>
      )}
      {!isSearching && (
        <Text as="div" variant="navigation" muted className={individual}>
          Individual models
        </Text>
      )}
    </>
  )
}

type OptionModelsProps = { readonly option: RoutingOption; readonly models: readonly ShownModel[] }

function OptionModels({ option, models }: OptionModelsProps) {
  if (models.length > 0)
    return models.map(model => (
      <ComboboxItem
        key={model.id}
        value={EDIT + model.id}
        label={`Edit routing for ${model.name}`}
        aria-label={`Edit routing for ${model.name}`}
        className={edit}
      >
        <ModelPolicyLabel model={model} policy={option.policy} />
        <MwIcon name="chevron" size="small" className={end} />
      </ComboboxItem>
    ))
  if (option.editable)
    return (
      <ComboboxItem value={EDIT} label="Edit custom routing" className={edit}>
        Edit custom routing
        <MwIcon name="chevron" size="small" className={end} />
      </ComboboxItem>
    )
  return (
    <Text as="p" variant="metadata" muted className={individual}>
      {option.description}
    </Text>
  )
}

const keywordsOf = ({ description, policy }: RoutingOption, models: readonly ShownModel[]): string[] => [
  'router',
  'automatic',
  description,
  ...models.flatMap(({ id, name }) => (policy.uses[id] ? [name, policy.uses[id]] : [])),
]

const styles = stylex.create({
  pair: { display: 'flex', gap: spaceTokens.size1, minWidth: 0 },
  main: { flexGrow: 1, justifyContent: 'start', minWidth: 0 },
  only: { justifyContent: 'space-between', minWidth: 0, width: '100%' },
  shown: { alignItems: 'center', display: 'inline-flex', gap: spaceTokens.size2, minWidth: 0 },
  name: { flexGrow: 1, minWidth: 0 },
  choices: {
    display: { default: 'grid', ':is([hidden])': 'none' },
    gap: spaceTokens.size1,
    gridTemplateColumns: 'repeat(2, minmax(0, 1fr))',
    paddingBlockEnd: spaceTokens.size1,
  },
  choice: {
    borderColor: { default: colorTokens.borderDefault, ':is([data-shown])': colorTokens.backgroundAccent },
    borderRadius: cornerTokens.cornerMedium,
    borderStyle: 'solid',
    borderWidth: strokeTokens.widthHairline,
    display: { default: 'flex', ':is([hidden])': 'none' },
  },
  edit: { display: { default: 'flex', ':is([hidden])': 'none' } },
  end: { marginInlineStart: 'auto' },
  individual: { paddingBlock: spaceTokens.size1_5, paddingInline: spaceTokens.size2 },
})

const { className: main } = stylex.props(styles.main)
const { className: only } = stylex.props(styles.only)
const { className: choices } = stylex.props(styles.choices)
const { className: choice } = stylex.props(surfaceStyles.item, styles.choice)
const { className: edit } = stylex.props(surfaceStyles.item, styles.edit)
const { className: end } = stylex.props(styles.end)
const { className: individual } = stylex.props(styles.individual)
