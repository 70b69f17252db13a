import * as stylex from '@stylexjs/stylex'
import type { ComponentProps, InputEvent, ReactNode } from 'react'
import { MwIcon } from '#design/icons/icon.tsx'
import { choiceStyles, indicatorStyle } from '#design/menus/choice-styles.ts'
import { keyboardFocusProps } from '#design/styles/keyboard-focus.ts'
import { pickerSearchStyles } from '#design/styles/picker-search-styles.ts'
import { surfaceStyles } from '#design/styles/surface-styles.ts'
import { colorTokens, dimensionTokens, spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { typography } from '#design/type/typography.ts'
import {
  ComboboxContent,
  ComboboxEmpty,
  ComboboxGroupLabel,
  ComboboxInput,
  ComboboxItem,
  ComboboxItemIndicator,
  ComboboxList,
} from '#kit/collections/combobox/combobox-parts.tsx'

type ModelListProps = {
  readonly align?: 'start' | 'end'
  /** What the search field is called. */
  readonly label: string
  readonly placeholder: string
  /** Shows when nothing matches. */
  readonly empty: string
  readonly children: ReactNode
}

/** The popup of a combobox of models: a search above what it finds. */
export const ModelList = ({ align = 'start', label, placeholder, empty, children }: ModelListProps) => (
  <ComboboxContent side="bottom" align={align} sideOffset={4} className={popup} onBeforeInput={keepHeight}>
    <div {...stylex.props(pickerSearchStyles.row)}>
      <MwIcon name="search" size="small" />
      <ComboboxInput aria-label={label} placeholder={placeholder} {...keyboardFocusProps({})} className={search} />
    </div>
    <ComboboxList {...stylex.props(styles.list)}>{children}</ComboboxList>
    <ComboboxEmpty className={nothing}>{empty}</ComboboxEmpty>
  </ComboboxContent>
)

/** A search finds less than there was. A popup that shrank with it would jump to the other side of its trigger. */
function keepHeight({ currentTarget: { style, offsetHeight } }: InputEvent<HTMLElement>) {
  style.minHeight ||= `min(${offsetHeight}px, var(--available-height))`
}

type ItemProps = Omit<ComponentProps<typeof ComboboxItem>, 'className' | 'children'> & { readonly children: ReactNode }

/** An entry with a mark while it is chosen. */
export const ModelListItem = ({ children, ...rest }: ItemProps) => (
  <ComboboxItem {...rest} className={item}>
    <span {...stylex.props(choiceStyles.label)}>{children}</span>
    <ComboboxItemIndicator aria-hidden="true" className={indicator}>
      <MwIcon name="check" size="small" weight="bold" />
    </ComboboxItemIndicator>
  </ComboboxItem>
)

export const ModelListHeading = ({ children }: { readonly children: ReactNode }) => (
  <ComboboxGroupLabel className={heading}>{children}</ComboboxGroupLabel>
)

/** Every word of the query, anywhere in what is known of an entry. */
export function matchesWords(
  { value, label, keywords = [] }: { value: unknown; label: string; keywords?: readonly string[] },
  query: string,
): boolean {
  const text = [String(value), label, ...keywords].join(' ').toLowerCase()
  return query
    .toLowerCase()
    .split(/\s+/)
    .every(word => text.includes(word))
}

const styles = stylex.create({
  popup: {
    display: 'flex',
    flexDirection: 'column',
    maxHeight: 'var(--available-height)',
    maxWidth: 'var(--available-width)',
    width: 'max(var(--anchor-width), 24rem)',
  },
  list: {
    maxHeight: `min(${dimensionTokens.heightCommandListMaximum}, 65dvh)`,
    minHeight: 0,
    overflowY: 'auto',
    overscrollBehavior: 'contain',
    padding: { default: spaceTokens.size1, ':has(+ [data-empty])': 0 },
    scrollPaddingBlock: spaceTokens.size4,
  },
  heading: {
    alignItems: 'center',
    color: colorTokens.textMuted,
    display: 'flex',
    gap: spaceTokens.size1,
    paddingBlock: spaceTokens.size1_5,
    paddingInline: spaceTokens.size2,
  },
  nothing: {
    color: colorTokens.textMuted,
    padding: { default: 0, ':is([data-empty])': spaceTokens.size4 },
    textAlign: 'center',
  },
})

const { className: popup } = stylex.props(surfaceStyles.popup, styles.popup)
const { className: search } = stylex.props(typography.input, pickerSearchStyles.field)
const { className: item } = stylex.props(surfaceStyles.item, choiceStyles.row)
const { className: indicator } = stylex.props(choiceStyles.indicator, indicatorStyle)
const { className: heading } = stylex.props(typography.navigation, styles.heading)
const { className: nothing } = stylex.props(typography.body, styles.nothing)
