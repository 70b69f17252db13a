import * as stylex from '@stylexjs/stylex'
import type { ComponentProps, ReactNode } from 'react'
import { MenuCheckboxItem, MenuItemIndicator, MenuRadioItem } from '#kit/menus/menu/choice-parts.tsx'
import { MenuContent } from '#kit/menus/menu/menu-content.tsx'
import { MenuGroupLabel, MenuItem, MenuSeparator, MenuSubmenuTrigger } from '#kit/menus/menu/menu-parts.tsx'
import { MwIcon } from '../icons/icon.tsx'
import { mergeClassName } from '../styles/class-names.ts'
import { styled } from '../styles/styled.tsx'
import { surfaceStyles } from '../styles/surface-styles.ts'
import {
  colorTokens,
  cornerTokens,
  dimensionTokens,
  iconSizeTokens,
  spaceTokens,
  strokeTokens,
} from '../tokens/tokens.stylex.ts'
import { typography } from '../type/typography.ts'
import { choiceStyles, indicatorStyle } from './choice-styles.ts'
import { menuRule } from './menu-rule.ts'

/** Pixels between a trigger and its popup. */
const SIDE_OFFSET = 6

export const MwMenuContent = (props: ComponentProps<typeof MenuContent>) => (
  <MenuContent sideOffset={SIDE_OFFSET} {...props} className={mergeClassName(surface, props.className)} />
)

export const MwMenuSubmenuContent = (props: ComponentProps<typeof MenuContent>) => (
  <MenuContent {...props} className={mergeClassName(surface, props.className)} />
)

type ItemProps = Omit<ComponentProps<typeof MenuItem>, 'children'> & { readonly children?: ReactNode }

export function MwMenuItem({ className, children, ...rest }: ItemProps) {
  const { className: own } = stylex.props(surfaceStyles.item, styles.item, rest.destructive && styles.destructive)
  return (
    <MenuItem {...rest} className={mergeClassName(own, className)}>
      {/* A shortcut stands at the end of the item. */}
      {rest.shortcut ? <ChoiceLabel>{children}</ChoiceLabel> : children}
    </MenuItem>
  )
}

type ChoiceProps = {
  /** With `start` the check mark stands on the first line of a long label. */
  readonly align?: 'center' | 'start'
  readonly children?: ReactNode
}

type CheckboxItemProps = Omit<ComponentProps<typeof MenuCheckboxItem>, keyof ChoiceProps> & ChoiceProps

export const MwMenuCheckboxItem = ({ align, className, children, ...rest }: CheckboxItemProps) => (
  <MenuCheckboxItem {...rest} className={mergeClassName(choiceClassName(align), className)}>
    <ChoiceLabel>{children}</ChoiceLabel>
    <CheckMark align={align} />
  </MenuCheckboxItem>
)

type RadioOptionProps = Omit<ComponentProps<typeof MenuRadioItem>, keyof ChoiceProps> & ChoiceProps

export const MwMenuRadioOption = ({ align, className, children, ...rest }: RadioOptionProps) => (
  <MenuRadioItem {...rest} className={mergeClassName(choiceClassName(align), className)}>
    <ChoiceLabel>{children}</ChoiceLabel>
    <CheckMark align={align} />
  </MenuRadioItem>
)

type SubmenuTriggerProps = Omit<ComponentProps<typeof MenuSubmenuTrigger>, 'children'> & {
  readonly children?: ReactNode
}

export const MwMenuSubmenuTrigger = ({ className, children, ...rest }: SubmenuTriggerProps) => (
  <MenuSubmenuTrigger {...rest} className={mergeClassName(submenuTrigger, className)}>
    <ChoiceLabel>{children}</ChoiceLabel>
    <MwIcon name="chevron" size="small" {...stylex.props(styles.chevron)} />
  </MenuSubmenuTrigger>
)

export const MwMenuSectionLabel = styled(MenuGroupLabel, () => stylex.props(typography.navigation, styles.sectionLabel))

export const MwMenuSeparator = styled(MenuSeparator, () => stylex.props(menuRule))

const ChoiceLabel = ({ children }: { readonly children?: ReactNode }) => <span className={label}>{children}</span>

const CheckMark = ({ align }: Pick<ChoiceProps, 'align'>) => (
  <MenuItemIndicator aria-hidden="true" className={align === 'start' ? firstLineIndicator : indicator}>
    <MwIcon name="check" size="small" weight="bold" />
  </MenuItemIndicator>
)

const choiceClassName = (align: ChoiceProps['align'] = 'center') => (align === 'start' ? topChoice : choice)

const DISABLED = ':is([data-disabled]:not([data-disabled="false"]))'
const HIGHLIGHTED = ':is([data-highlighted]):not([data-disabled]:not([data-disabled="false"]))'

const PICTURE = '> :is(svg, [data-slot="avatar"], [data-slot="picture"]):first-child'
/** What stands at its beginning itself, or in its label. */
const PICTURES = `${PICTURE}, > span:first-child ${PICTURE}`
const BELOW_PICTURES =
  `:is([role="menu"]:has([role^="menuitem"] ${PICTURE}, [role^="menuitem"] > span:first-child ${PICTURE}) *)` +
  `:not(:has(${PICTURES}))`

const styles = stylex.create({
  // In a menu with pictures all words begin at one edge.
  item: {
    paddingInlineStart: {
      default: spaceTokens.size2,
      [BELOW_PICTURES]: `calc(2 * ${spaceTokens.size2} + ${iconSizeTokens.sizeWidthMedium})`,
    },
  },
  surface: {
    // Inside the popup's border and padding.
    '--mw-inner-radius': `calc(${cornerTokens.cornerLarge} - ${spaceTokens.size1} - ${strokeTokens.widthHairline})`,
    maxHeight: 'var(--available-height)',
    maxWidth: 'var(--available-width)',
    minWidth: `min(${dimensionTokens.widthSidebar}, var(--available-width))`,
    overflowY: 'auto',
    overscrollBehavior: 'contain',
    padding: spaceTokens.size1,
  },
  destructive: {
    backgroundColor: { default: 'transparent', [HIGHLIGHTED]: colorTokens.backgroundDestructiveTint },
    color: { default: colorTokens.textDestructive, [DISABLED]: colorTokens.textMuted },
  },
  submenuTrigger: {
    backgroundColor: {
      default: 'transparent',
      ':is([data-highlighted], [data-open])': colorTokens.backgroundNeutralTint,
    },
    // It is a button, which would look like one.
    borderStyle: 'none',
    textAlign: 'start',
    width: '100%',
  },
  chevron: { scale: { default: 'none', ':is(:dir(rtl))': '-1 1' } },
  sectionLabel: {
    color: colorTokens.textMuted,
    paddingBlock: spaceTokens.size1_5,
    paddingInline: spaceTokens.size2,
  },
})

const { className: surface } = stylex.props(surfaceStyles.popup, styles.surface)
const { className: choice } = stylex.props(surfaceStyles.item, styles.item, choiceStyles.row)
const { className: topChoice } = stylex.props(surfaceStyles.item, styles.item, choiceStyles.row, choiceStyles.top)
const { className: submenuTrigger } = stylex.props(
  surfaceStyles.item,
  styles.item,
  choiceStyles.row,
  styles.submenuTrigger,
)
const { className: label } = stylex.props(choiceStyles.label)
const { className: indicator } = stylex.props(choiceStyles.indicator, indicatorStyle)
const { className: firstLineIndicator } = stylex.props(choiceStyles.indicator, choiceStyles.firstLine, indicatorStyle)
