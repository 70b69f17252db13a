import * as stylex from '@stylexjs/stylex'
import { SmallBadge } from '#design/indicators/badge.tsx'
import { Spinner } from '#design/indicators/spinner.tsx'
import { Item, MwItemActions, MwItemContent, MwItemDescription, MwItemMedia, MwItemTitle } from '#design/items/item.tsx'
import { joinClassNames } from '#design/styles/class-names.ts'
import { colorTokens, dimensionTokens, spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { FormError } from '#src/forms/form-notes.tsx'
import { brandTile } from '../brands/brand-tile.ts'
import { connectorBrandStyle } from '../brands/connector-brands.ts'
import { ConnectorIcon } from '../brands/connector-icon.tsx'
import type { ConnectorRowData } from '../connector-source.ts'
import { ConnectorRowAction } from './connector-row-action.tsx'
import { ConnectorRowMenu } from './connector-row-menu.tsx'
import { connectorStatusLine } from './connector-status-line.ts'
import { ConnectorTools } from './connector-tools.tsx'
import type { ConnectorRowActions, ConnectorRowState } from './use-connector-row-states.ts'

export type ConnectorRowProps = {
  readonly row: ConnectorRowData
  readonly state: ConnectorRowState
  readonly actions: ConnectorRowActions
  /** The viewer may look, but not change. */
  readonly disabled: boolean
  /** It belongs to one bot, and stays there. */
  readonly fixed: boolean
  readonly canSignOut: boolean
}

export function ConnectorRow(props: ConnectorRowProps) {
  const { row, state } = props
  const { name, url, protocol, status } = row
  const line = connectorStatusLine(row, state)
  return (
    <Item style={connectorBrandStyle(url)} className={joinClassNames(item, brandTile(url))}>
      <MwItemMedia>
        <ConnectorIcon url={url} name={name} />
      </MwItemMedia>
      <MwItemContent {...stylex.props(styles.content)}>
        <MwItemTitle>
          {name}
          {protocol === 'a2a' && <SmallBadge variant="outline">A2A</SmallBadge>}
        </MwItemTitle>
        <MwItemDescription wrap title={line} className={status === 'failed' ? danger : undefined}>
          {line}
        </MwItemDescription>
      </MwItemContent>
      <MwItemActions {...stylex.props(styles.buttons)}>
        <ConnectorRowAction {...props} />
        {(state.waiting || state.busy === 'check') && <Spinner size="small" />}
        <ConnectorRowMenu {...props} />
      </MwItemActions>
      {(status === 'ready' || state.error) && (
        <div {...stylex.props(styles.below)}>
          {status === 'ready' && <ConnectorTools {...row} />}
          <FormError>{state.error}</FormError>
        </div>
      )}
    </Item>
  )
}

const styles = stylex.create({
  danger: { color: colorTokens.textDestructive },
  item: { flexWrap: 'wrap' },
  // In a narrow list, such as on a bot's card, the buttons take a line of their own.
  content: { flexBasis: '9rem' },
  buttons: { marginInlineStart: 'auto' },
  /** Where the row's text begins. */
  below: {
    display: { default: 'block', ':empty': 'none' },
    flexBasis: '100%',
    minWidth: 0,
    paddingInlineStart: `calc(${dimensionTokens.heightMedium} + ${spaceTokens.size2})`,
  },
})
const { className: item } = stylex.props(styles.item)
const { className: danger } = stylex.props(styles.danger)
