import * as stylex from '@stylexjs/stylex'
import { MwIcon } from '#design/icons/icon.tsx'
import { surfaceStyles } from '#design/styles/surface-styles.ts'
import { colorTokens, cornerTokens, spaceTokens, strokeTokens } from '#design/tokens/tokens.stylex.ts'
import { Meta, MutedText } from '#design/type/text.tsx'
import { ComboboxGroup, ComboboxItem } from '#kit/collections/combobox/combobox-parts.tsx'
import type { ShownModel } from '../shown-model.ts'
import { ModelPolicyLabel } from './model-label.tsx'
import { ModelListHeading } from './model-list.tsx'
import { modelsOfOption, offeredOptions, type RoutingOption } from './routing-option.ts'

const EDIT = '__edit_routing__/'

/** Whether the value of an entry stands for the routing editor. */
export const leadsToEditor = (value: string): boolean => value.startsWith(EDIT)

type RoutingEntriesProps = {
  readonly options: readonly RoutingOption[]
  readonly models: readonly ShownModel[]
  readonly shown: RoutingOption | undefined
  readonly search: string
}

/** The routings that can be chosen in place of one model, and what the shown one runs on. */
export function RoutingEntries({ options, models, shown, search }: RoutingEntriesProps) {
  const isSearching = search.trim() !== ''
  return (
    <>
      <ComboboxGroup {...stylex.props(styles.choices)}>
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
        <MutedText as="div" variant="navigation" className={individual}>
          Individual models
        </MutedText>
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
    <Meta as="p" className={individual}>
      {option.description}
    </Meta>
  )
}

const keywordsOf = ({ description, policy }: RoutingOption, models: readonly ShownModel[]): string[] => [
  'router',
  'automatic',
  description,
  ...models.flatMap(({ id, name }) => (policy.uses[id] ? [name, policy.uses[id]] : [])),
]

const styles = stylex.create({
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
const { className: choice } = stylex.props(surfaceStyles.item, styles.choice)
const { className: edit } = stylex.props(surfaceStyles.item, styles.edit)
const { className: end } = stylex.props(styles.end)
const { className: individual } = stylex.props(styles.individual)
