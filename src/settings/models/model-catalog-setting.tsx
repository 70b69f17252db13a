import * as stylex from '@stylexjs/stylex'
import { useDeferredValue, useState } from 'react'
import { QuietButton } from '#design/button/button.tsx'
import { GroupedList, MwGroupedListCell, MwGroupedListRow } from '#design/grouped-list/grouped-list.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { RollingNumber } from '#design/indicators/rolling-number.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { entrances } from '#design/motion/entrances.ts'
import { motionTokens, spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { visuallyHidden } from '#design/type/text-styles.ts'
import { MutedText, Note } from '#design/type/text.tsx'
import { SearchBox } from '#src/forms/search-box.tsx'
import { ProviderMark } from '#src/models/makers/provider-mark.tsx'
import type { ShownModel } from '#src/models/shown-model.ts'
import {
  type Gateway,
  groupModelsByMaker,
  type ModelConnection,
  modelGateway,
  queryWords,
  selectionState,
} from './model-groups.ts'
import { ModelCheckbox, ModelMakerGroup } from './model-maker-group.tsx'

type ModelCatalogSettingProps = {
  readonly models: readonly ShownModel[]
  readonly connections: readonly ModelConnection[]
  /** Ids of the models that the person's bots don't use. */
  readonly hidden: readonly string[]
  readonly onHiddenChange: (hidden: readonly string[]) => void
}

const idsOn = (models: readonly ShownModel[], gateway: Gateway) =>
  models.filter(model => modelGateway(model) === gateway).map(({ id }) => id)

/** Every model there is, with a switch for each way to it. */
export function ModelCatalogSetting({ models, connections, hidden, onHiddenChange }: ModelCatalogSettingProps) {
  const [typed, setTyped] = useState('')
  const [isDescending, setDescending] = useState(false)
  const [opened, setOpened] = useState<ReadonlySet<string>>(new Set())
  // The field never waits for the table.
  const query = useDeferredValue(typed)
  const groups = groupModelsByMaker(models, query, isDescending)
  const shown = groups.flatMap(group => group.models)
  const isSearching = queryWords(query).length > 0

  const hiddenIds = new Set(hidden)
  const turn = (ids: readonly string[], checked: boolean | 'indeterminate') => {
    const turned = new Set(ids)
    const others = hidden.filter(id => !turned.has(id))
    onHiddenChange(checked === false ? [...others, ...turned] : others)
  }
  const toggle = (maker: string, open: boolean) => {
    if (isSearching) return
    const others = [...opened].filter(known => known !== maker)
    setOpened(new Set(open ? [...others, maker] : others))
  }

  return (
    <MwStack gap={4}>
      <MwRow gap={4}>
        <SearchBox
          size="large"
          label="Search models"
          placeholder={`Search ${models.length} models`}
          value={typed}
          onValueChange={setTyped}
          className={stylex.props(styles.search).className}
        />
        <MwRow role="status" gap={1} wrap={false}>
          <MutedText>
            <RollingNumber value={models.filter(({ id }) => !hiddenIds.has(id)).length} />
          </MutedText>
          <MutedText>{` of ${models.length} selected`}</MutedText>
        </MwRow>
      </MwRow>
      <GroupedList columns={connections.length} narrowWidth="0px" aria-label="Models by maker and connection">
        <MwGroupedListRow>
          <span {...stylex.props(styles.sort)}>
            <QuietButton onClick={() => setDescending(!isDescending)}>
              Model
              <span {...stylex.props(visuallyHidden)}>{isDescending ? 'descending' : 'ascending'}</span>
              <MwIcon
                name="arrowUp"
                size="small"
                className={stylex.props(styles.arrow, isDescending && styles.turned).className}
              />
            </QuietButton>
          </span>
          {connections.map(({ gateway, label }) => {
            const ids = idsOn(shown, gateway)
            return (
              <MwGroupedListCell key={gateway} align="center">
                <MwStack gap={1} align="center">
                  <MwRow gap={1} wrap={false}>
                    <ProviderMark provider={gateway} small />
                    {label}
                  </MwRow>
                  {ids.length > 0 && (
                    <ModelCheckbox
                      label={`Use ${isSearching ? 'the models found' : 'all models'} through ${label}`}
                      checked={selectionState(ids, hiddenIds)}
                      onTurn={checked => turn(ids, checked)}
                    />
                  )}
                </MwStack>
              </MwGroupedListCell>
            )
          })}
        </MwGroupedListRow>
        {groups.map(group => (
          <ModelMakerGroup
            key={group.maker}
            group={group}
            query={query}
            open={isSearching || opened.has(group.maker)}
            onOpenChange={open => toggle(group.maker, open)}
            connections={connections}
            hidden={hiddenIds}
            onTurn={turn}
            idsOn={idsOn}
          />
        ))}
      </GroupedList>
      {groups.length === 0 && (
        <Note role="status" className={stylex.props(entrances.fade).className}>
          No model matches “{query.trim()}”. Try a maker, like DeepSeek, or part of a name.
        </Note>
      )}
    </MwStack>
  )
}

const styles = stylex.create({
  search: { flexBasis: '16rem', flexGrow: 1, width: 'auto' },
  /** Its text stands above the names. */
  sort: { marginInlineStart: `calc(${spaceTokens.size3} * -1)` },
  arrow: { transitionDuration: motionTokens.durationStandard, transitionProperty: 'rotate' },
  turned: { rotate: '180deg' },
})
