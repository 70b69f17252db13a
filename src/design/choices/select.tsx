import * as stylex from '@stylexjs/stylex'
import { type ComponentProps, isValidElement, type ReactNode } from 'react'
import type { ListItem } from '#kit/behaviours/list-data.ts'
import { useKept } from '#kit/core/react/use-kept.ts'
import {
  SelectContent,
  SelectEmpty,
  SelectGroupLabel,
  SelectInput,
  SelectItem,
  SelectItemIndicator,
  SelectList,
  SelectRoot,
  type SelectRootProps,
  SelectSeparator,
  SelectTrigger,
  SelectValue,
} from '#kit/menus/select/select-parts.tsx'
import { fieldStyles } from '../fields/field-styles.ts'
import { MwIcon } from '../icons/icon.tsx'
import { choiceStyles, indicatorStyle } from '../menus/choice-styles.ts'
import { menuRule } from '../menus/menu-rule.ts'
import { mergeClassName } from '../styles/class-names.ts'
import { focusStyles } from '../styles/focus-styles.ts'
import { keyboardFocusProps } from '../styles/keyboard-focus.ts'
import { pickerSearchStyles } from '../styles/picker-search-styles.ts'
import { styled } from '../styles/styled.tsx'
import { surfaceStyles } from '../styles/surface-styles.ts'
import { colorTokens, cornerTokens, dimensionTokens, spaceTokens, strokeTokens } from '../tokens/tokens.stylex.ts'
import { typography } from '../type/typography.ts'

/** One choice out of a list that opens. It knows its options before that, from the `MwSelectItem`s inside. */
export function Select<Value = string>(props: SelectRootProps<Value>) {
  const items = useKept(props.items ?? itemsIn(props.children))
  return <SelectRoot {...props} items={items} />
}

function itemsIn(children: ReactNode): readonly ListItem[] | undefined {
  const items: ListItem[] = []
  const walk = (node: ReactNode) => {
    if (Array.isArray(node)) return node.forEach(walk)
    if (!isValidElement<Partial<ItemProps>>(node)) return
    const { value, label, disabled, children: inside } = node.props
    if (node.type !== MwSelectItem) return walk(inside)
    if (value !== undefined) items.push({ value, label: label ?? textOf(inside), ...(disabled && { disabled }) })
  }
  walk(children)
  return items.length > 0 ? items : undefined
}

function textOf(node: ReactNode): string {
  if (typeof node === 'string' || typeof node === 'number') return String(node)
  if (Array.isArray(node)) return node.map(textOf).join('')
  return isValidElement<{ readonly children?: ReactNode }>(node) ? textOf(node.props.children) : ''
}

type TriggerProps = Omit<ComponentProps<typeof SelectTrigger>, 'children'> & {
  readonly variant?: 'default' | 'ghost'
  readonly children?: ReactNode
}

export const MwSelectTrigger = ({ variant = 'default', className, children, ...rest }: TriggerProps) => (
  <SelectTrigger {...rest} className={mergeClassName(variant === 'ghost' ? ghostTrigger : trigger, className)}>
    {children ?? <MwSelectValue />}
    <span aria-hidden="true" {...stylex.props(styles.chevron)}>
      <MwIcon name="chevronDown" size="small" weight="bold" />
    </span>
  </SelectTrigger>
)

export const MwSelectValue = ({ className, ...rest }: ComponentProps<typeof SelectValue>) => (
  <SelectValue {...rest} className={mergeClassName(value, className)} />
)

export const MwSelectContent = styled(SelectContent, () => stylex.props(surfaceStyles.popup, styles.content), {
  sideOffset: 4,
  align: 'start',
})

type SearchedProps = {
  /** What the search is called. */
  readonly label: string
  readonly children: ReactNode
}

/** For lists in which one has to look for an option. */
export const MwSelectSearchedContent = ({ label, children }: SearchedProps) => (
  <MwSelectContent {...stylex.props(styles.searched)}>
    <div {...stylex.props(pickerSearchStyles.row)}>
      <MwIcon name="search" size="small" />
      <SelectInput aria-label={label} placeholder={label} {...keyboardFocusProps({})} className={search} />
    </div>
    <SelectList {...stylex.props(styles.list)}>{children}</SelectList>
    <SelectEmpty className={empty}>Nothing found.</SelectEmpty>
  </MwSelectContent>
)

type ItemProps = Omit<ComponentProps<typeof SelectItem>, 'children'> & { readonly children?: ReactNode }

export const MwSelectItem = ({ className, children, ...rest }: ItemProps) => (
  <SelectItem {...rest} className={mergeClassName(item, className)}>
    <span className={itemLabel}>{children}</span>
    <SelectItemIndicator aria-hidden="true" className={indicator}>
      <MwIcon name="check" size="small" weight="bold" />
    </SelectItemIndicator>
  </SelectItem>
)

export const MwSelectGroupLabel = styled(SelectGroupLabel, () => stylex.props(typography.navigation, styles.groupLabel))

export const MwSelectSeparator = styled(SelectSeparator, () => stylex.props(menuRule, styles.separator))

const HOVERED = ':is(:hover, [data-preview~="hover"]):not(:disabled, [data-disabled]:not([data-disabled="false"]))'
const DISABLED = ':is(:disabled, [data-disabled]:not([data-disabled="false"]))'

const styles = stylex.create({
  trigger: {
    alignItems: 'center',
    cursor: { default: 'pointer', [DISABLED]: 'not-allowed' },
    display: 'inline-flex',
    gap: spaceTokens.size2,
    height: dimensionTokens.heightMedium,
    justifyContent: 'space-between',
    margin: 0,
    minWidth: 0,
    paddingBlock: 0,
    paddingInline: spaceTokens.paddingControl,
    textAlign: 'start',
    userSelect: 'none',
    width: '100%',
  },
  ghost: {
    backdropFilter: 'none',
    backgroundColor: { default: 'transparent', [HOVERED]: colorTokens.backgroundNeutralTint },
    borderStyle: 'none',
  },
  chevron: { color: colorTokens.textMuted, display: 'flex', flexShrink: 0 },
  value: { minWidth: 0, overflow: 'hidden', textAlign: 'start', textOverflow: 'ellipsis', whiteSpace: 'nowrap' },
  content: {
    // Inside the popup's border and padding.
    '--mw-inner-radius': `calc(${cornerTokens.cornerLarge} - ${spaceTokens.size1} - ${strokeTokens.widthHairline})`,
    maxHeight: 'var(--available-height)',
    maxWidth: 'var(--available-width)',
    overflowY: 'auto',
    overscrollBehavior: 'contain',
    padding: spaceTokens.size1,
    width: 'var(--anchor-width)',
  },
  searched: { display: 'flex', flexDirection: 'column', overflowY: 'hidden', padding: 0 },
  list: { minHeight: 0, overflowY: 'auto', overscrollBehavior: 'contain', padding: spaceTokens.size1 },
  empty: { color: colorTokens.textMuted, padding: { default: 0, ':is([data-empty])': spaceTokens.size3 } },
  groupLabel: {
    color: colorTokens.textMuted,
    paddingBlock: spaceTokens.size1_5,
    paddingInline: spaceTokens.size2,
  },
  separator: { pointerEvents: 'none' },
})

const triggerStyles = [
  typography.control,
  focusStyles.ring,
  fieldStyles.frame,
  fieldStyles.invalid,
  fieldStyles.disabled,
  styles.trigger,
]
const { className: trigger } = stylex.props(triggerStyles)
const { className: ghostTrigger } = stylex.props(triggerStyles, styles.ghost)
const { className: value } = stylex.props(styles.value)
const { className: item } = stylex.props(surfaceStyles.item, choiceStyles.row)
const { className: itemLabel } = stylex.props(choiceStyles.label)
const { className: indicator } = stylex.props(choiceStyles.indicator, indicatorStyle)
const { className: search } = stylex.props(typography.input, pickerSearchStyles.field)
const { className: empty } = stylex.props(typography.body, styles.empty)
