import * as stylex from '@stylexjs/stylex'
import { Checkbox, MwCheckboxIndicator } from '#design/choices/checkbox.tsx'
import {
  MwGroupedListNested,
  MwGroupedListPanel,
  MwGroupedListToggle,
  MwGroupedListToggleRow,
} from '#design/grouped-list/grouped-list-toggle.tsx'
import { MwGroupedListCell, MwGroupedListRow } from '#design/grouped-list/grouped-list.tsx'
import { RollingNumber } from '#design/indicators/rolling-number.tsx'
import { Item, MwItemContent, MwItemDescription, MwItemMedia, MwItemTitle } from '#design/items/item.tsx'
import { entrances } from '#design/motion/entrances.ts'
import { colorTokens } from '#design/tokens/tokens.stylex.ts'
import { Meta, MutedText } from '#design/type/text.tsx'
import { brandStyle } from '#src/models/makers/model-makers.ts'
import { ProviderMark } from '#src/models/makers/provider-mark.tsx'
import type { ShownModel } from '#src/models/shown-model.ts'
import { HighlightedText } from './highlighted-text.tsx'
import { type Gateway, type ModelConnection, type ModelGroup, type ModelRow, selectionState } from './model-groups.ts'

/** Rows of a group that opens come in one after another, up to a point. */
const STEP_MS = 18
const MAX_STEPS = 12

type ModelMakerGroupProps = {
  readonly group: ModelGroup
  readonly query: string
  readonly open: boolean
  readonly onOpenChange: (open: boolean) => void
  readonly connections: readonly ModelConnection[]
  readonly hidden: ReadonlySet<string>
  readonly onTurn: (ids: readonly string[], checked: boolean | 'indeterminate') => void
  readonly idsOn: (models: readonly ShownModel[], gateway: Gateway) => readonly string[]
}

/** One maker's models, each with the gateways that lead to it. */
export function ModelMakerGroup(props: ModelMakerGroupProps) {
  const { group, query, open, onOpenChange, connections, hidden, onTurn, idsOn } = props
  const { maker, label, models, rows } = group
  const onCount = rows.filter(row => !isOff(row, hidden)).length
  return (
    <MwGroupedListNested
      open={open}
      onOpenChange={next => onOpenChange(next)}
      data-off={onCount === 0 ? '' : undefined}
      style={brandStyle(maker)}
    >
      <MwGroupedListToggleRow>
        <MwGroupedListToggle>
          <Item>
            <MwItemMedia>
              <ProviderMark provider={maker} variant="tile" />
            </MwItemMedia>
            <MwItemContent>
              <MwItemTitle {...stylex.props(onCount === 0 && styles.off)}>
                <span>
                  <HighlightedText text={label} query={query} />
                </span>
                <Meta>
                  <RollingNumber value={onCount} />
                  {onCount < rows.length && `/${rows.length}`}
                </Meta>
              </MwItemTitle>
            </MwItemContent>
          </Item>
        </MwGroupedListToggle>
        {connections.map(({ gateway, label: connection }) => {
          const ids = idsOn(models, gateway)
          return (
            <MwGroupedListCell key={gateway} align="center">
              {ids.length > 0 && (
                <ModelCheckbox
                  label={`Use ${label} models through ${connection}`}
                  checked={selectionState(ids, hidden)}
                  onTurn={checked => onTurn(ids, checked)}
                />
              )}
            </MwGroupedListCell>
          )
        })}
      </MwGroupedListToggleRow>
      <MwGroupedListPanel>
        {rows.map((row, index) => (
          <MwGroupedListRow
            key={row.ids[0]}
            data-off={isOff(row, hidden) ? '' : undefined}
            className={stylex.props(entrances.rise).className}
            style={{ animationDelay: `${Math.min(index, MAX_STEPS) * STEP_MS}ms` }}
          >
            <Item>
              <MwItemContent>
                <MwItemTitle {...stylex.props(isOff(row, hidden) && styles.off)}>
                  <span>
                    <HighlightedText text={row.name} query={query} />
                  </span>
                </MwItemTitle>
                <MwItemDescription>{row.ids[0]}</MwItemDescription>
              </MwItemContent>
            </Item>
            {connections.map(({ gateway, label: connection }) => {
              const model = row.routes.get(gateway)
              return (
                <MwGroupedListCell key={gateway} align="center">
                  {model ? (
                    <ModelCheckbox
                      label={`Use ${row.name} through ${connection}`}
                      checked={!hidden.has(model.id)}
                      onTurn={checked => onTurn([model.id], checked)}
                    />
                  ) : (
                    <MutedText role="img" aria-label={`Not on ${connection}`}>
                      –
                    </MutedText>
                  )}
                </MwGroupedListCell>
              )
            })}
          </MwGroupedListRow>
        ))}
      </MwGroupedListPanel>
    </MwGroupedListNested>
  )
}

const isOff = ({ ids }: ModelRow, hidden: ReadonlySet<string>) => ids.every(id => hidden.has(id))

type ModelCheckboxProps = {
  readonly label: string
  readonly checked: boolean | 'indeterminate'
  readonly onTurn: (checked: boolean | 'indeterminate') => void
}

export const ModelCheckbox = ({ label, checked, onTurn }: ModelCheckboxProps) => (
  <Checkbox aria-label={label} checked={checked} onCheckedChange={next => onTurn(next)}>
    <MwCheckboxIndicator />
  </Checkbox>
)

const styles = stylex.create({ off: { color: colorTokens.textMuted } })
