import * as stylex from '@stylexjs/stylex'
import { useMemo, useState } from 'react'
import { joinClassNames } from '#design/styles/class-names.ts'
import { surfaceStyles } from '#design/styles/surface-styles.ts'
import { colorTokens, dimensionTokens, spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { typography } from '#design/type/typography.ts'
import { createController } from '#kit/core/declaring/controller.ts'
import type { TriggerMenuApi } from '#kit/text-entry/trigger-menu/trigger-menu-api.ts'
import {
  TriggerMenuContent,
  TriggerMenuItem,
  TriggerMenuList,
  TriggerMenuRoot,
} from '#kit/text-entry/trigger-menu/trigger-menu-parts.tsx'
import type { TriggerItem, TriggerRule } from '#kit/text-entry/trigger-menu/trigger-rule.ts'
import { referenceToToken } from '#src/conversation/text/reference-links.ts'
import type { ComposerTrigger, Suggestion } from './composer-triggers.ts'
import { SuggestionIcon } from './suggestion-icon.tsx'

/** Pixels between the text and the popup. */
const SIDE_OFFSET = 8

type MenuProps = {
  readonly triggers: readonly ComposerTrigger[]
  /** What the menu stands at. */
  readonly anchor: HTMLElement | null
  /** Gets what was chosen; answering true puts nothing into the text. */
  readonly onChoose?: (suggestion: Suggestion) => boolean | void
}

/** The suggestions of the text field around it. */
export function SuggestionMenu({ triggers, anchor, onChoose }: MenuProps) {
  const [menu] = useState(() => createController<TriggerMenuApi>())
  /** All that were listed: a closing menu still shows the last ones. */
  const [listed] = useState(() => new Map<string, Suggestion>())
  const rules = useMemo(
    () => triggers.map(trigger => ruleOf(trigger, () => menu.getQuery() ?? '', listed)),
    [triggers, menu, listed],
  )
  return (
    <TriggerMenuRoot
      controller={menu}
      triggers={rules}
      onSelect={(key, details) => {
        const suggestion = listed.get(String(key))
        if (suggestion && onChoose?.(suggestion) === true) details.preventDefault()
      }}
    >
      <TriggerMenuContent anchor={anchor} side="top" align="start" sideOffset={SIDE_OFFSET} className={popup}>
        <TriggerMenuList>
          {({ items }) =>
            items.map(item => {
              const suggestion = typeof item === 'object' && 'value' in item && listed.get(String(item.value))
              return suggestion && <SuggestionRow key={suggestion.key} suggestion={suggestion} />
            })
          }
        </TriggerMenuList>
      </TriggerMenuContent>
    </TriggerMenuRoot>
  )
}

const SuggestionRow = ({ suggestion }: { readonly suggestion: Suggestion }) => (
  <TriggerMenuItem value={suggestion.key} label={suggestion.label} className={row}>
    <SuggestionIcon suggestion={suggestion} />
    <span className={suggestion.label.startsWith('/') ? command : label}>{suggestion.label}</span>
    {suggestion.hint && <span className={hint}>{suggestion.hint}</span>}
  </TriggerMenuItem>
)

/** The kit would ask a function only when typing rests; these are known at once. */
function ruleOf(trigger: ComposerTrigger, readQuery: () => string, listed: Map<string, Suggestion>): TriggerRule {
  const { char, boundary, minQuery = 0, search } = trigger
  let last: { readonly query: string; readonly items: readonly TriggerItem[] } | undefined
  return {
    char,
    boundary,
    filter: false,
    get items() {
      const query = readQuery()
      if (last?.query === query) return last.items
      const found = query.length < minQuery ? [] : search(query)
      for (const suggestion of found) listed.set(suggestion.key, suggestion)
      last = { query, items: found.map(suggestion => ({ value: suggestion.key, label: suggestion.label })) }
      return last.items
    },
    insert: ({ value, label: text }) => {
      const suggestion = listed.get(String(value))
      return suggestion?.reference ? referenceToToken(suggestion.reference) : (suggestion?.insert ?? text)
    },
  }
}

const styles = stylex.create({
  popup: {
    maxHeight: `min(${dimensionTokens.heightCommandListMaximum}, var(--available-height))`,
    maxWidth: 'var(--available-width)',
    minWidth: `min(${dimensionTokens.widthPopover}, var(--available-width))`,
    overflowY: 'auto',
    overscrollBehavior: 'contain',
    padding: spaceTokens.size1,
  },
  row: { minWidth: 0 },
  text: { flexShrink: 0, maxWidth: '100%', overflow: 'hidden', textOverflow: 'ellipsis', whiteSpace: 'nowrap' },
  hint: {
    color: colorTokens.textMuted,
    flexShrink: 1,
    minWidth: 0,
    overflow: 'hidden',
    textOverflow: 'ellipsis',
    whiteSpace: 'nowrap',
  },
})

const { className: popup } = stylex.props(surfaceStyles.popup, styles.popup)
const { className: row } = stylex.props(surfaceStyles.item, styles.row)
const { className: label } = stylex.props(styles.text)
const command = joinClassNames(stylex.props(typography.code).className, label)
const { className: hint } = stylex.props(typography.metadata, styles.hint)
