import * as stylex from '@stylexjs/stylex'
import { useRef, useState } from 'react'
import { OutlineButton } from '#design/button/button.tsx'
import { IconButton } from '#design/button/icon-button.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { ComboboxGroup, ComboboxRoot, ComboboxTrigger } from '#kit/collections/combobox/combobox-parts.tsx'
import { makerLabel } from '../makers/model-makers.ts'
import { ProviderMark } from '../makers/provider-mark.tsx'
import { groupModelsByMaker, type ShownModel } from '../shown-model.ts'
import { fullModelName, ModelLabel } from './model-label.tsx'
import { matchesWords, ModelList, ModelListHeading, ModelListItem } from './model-list.tsx'
import { leadsToEditor, RoutingEntries } from './routing-entries.tsx'
import { modelValueLabel, type RoutingOption } from './routing-option.ts'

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
  const label = modelValueLabel(value, models, options)

  const choose = (chosen: string) => {
    if (leadsToEditor(chosen)) {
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
        // Pressing the chosen model changes nothing, but counts as a choice.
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
          <OutlineButton
            aria-label="Routing settings"
            aria-description={label}
            disabled={disabled}
            {...stylex.props(styles.main)}
            onClick={() => value !== null && routing?.onEdit(value)}
          >
            <MwIcon name="route" size="small" />
            {label}
          </OutlineButton>
          <ComboboxTrigger
            id={id}
            aria-label="Change model"
            aria-description={label}
            render={<IconButton icon="chevronUpDown" iconSize="small" variant="outline" size="icon" />}
          />
        </span>
      ) : (
        <ComboboxTrigger
          id={id}
          aria-label="Model"
          aria-description={label}
          render={<OutlineButton {...stylex.props(styles.only)} />}
        >
          {value === null || optionOf(value) ? (
            <span {...stylex.props(styles.shown)}>
              <MwIcon name="route" size="small" />
              {label}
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
              <ModelListItem key={model.id} value={model.id} label={fullModelName(model)}>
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

const styles = stylex.create({
  pair: { display: 'flex', gap: spaceTokens.size1, minWidth: 0 },
  main: { flexGrow: 1, justifyContent: 'start', minWidth: 0 },
  only: { justifyContent: 'space-between', minWidth: 0, width: '100%' },
  shown: { alignItems: 'center', display: 'inline-flex', gap: spaceTokens.size2, minWidth: 0 },
  name: { flexGrow: 1, minWidth: 0 },
})
