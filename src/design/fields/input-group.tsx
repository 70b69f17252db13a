import * as stylex from '@stylexjs/stylex'
import { type ComponentProps, createContext, type MouseEvent, useContext } from 'react'
import { InputRoot, type InputRootProps } from '#kit/text-entry/text-roots.tsx'
import { Button, type ButtonProps } from '../button/button.tsx'
import { joinClassNames, mergeClassName } from '../styles/class-names.ts'
import { focusStyles } from '../styles/focus-styles.ts'
import { keyboardFocusProps } from '../styles/keyboard-focus.ts'
import { shadowTokens } from '../tokens/component-tokens.stylex.ts'
import {
  colorTokens,
  cornerTokens,
  dimensionTokens,
  opacityTokens,
  spaceTokens,
  strokeTokens,
} from '../tokens/tokens.stylex.ts'
import { typography } from '../type/typography.ts'
import { fieldStyles } from './field-styles.ts'

type Size = keyof typeof sizes
const SizeContext = createContext<Size>('medium')

type GroupProps = ComponentProps<'div'> & { readonly variant?: 'default' | 'quiet'; readonly size?: Size }

/** One text field with what belongs to it: an icon, a unit, small buttons. */
export function InputGroup({ variant = 'default', size = 'medium', className, ...rest }: GroupProps) {
  const { className: own } = stylex.props(
    typography.input,
    focusStyles.field,
    fieldStyles.frame,
    styles.group,
    variant === 'quiet' && styles.quiet,
    sizes[size],
  )
  return (
    <SizeContext value={size}>
      <div role="group" {...rest} className={joinClassNames(own, className)} />
    </SizeContext>
  )
}

type InputProps = InputRootProps & { readonly variant?: 'text' | 'code' }

export function MwInputGroupInput({ variant = 'text', className, ...rest }: InputProps) {
  const { className: own } = stylex.props(
    typography.input,
    fieldStyles.text,
    styles.input,
    variant === 'code' && fieldStyles.code,
  )
  return <InputRoot {...rest} {...keyboardFocusProps(rest)} className={mergeClassName(own, className)} />
}

type AddonProps = ComponentProps<'div'> & { readonly align?: keyof typeof addons }

/** Stands before or after the text. A press on it goes to the text, unless it meets a button. */
export function MwInputGroupAddon({ align = 'inline-start', className, onClick, ...rest }: AddonProps) {
  const size = useContext(SizeContext)
  const { className: own } = stylex.props(styles.addon, addons[align], size === 'small' && addonsInSmall[align])
  const press = (event: MouseEvent<HTMLDivElement>) => {
    onClick?.(event)
    if (event.target instanceof Element && event.target.closest('button')) return
    event.currentTarget.parentElement?.querySelector('input')?.focus()
  }
  return <div {...rest} data-align={align} onClick={press} className={joinClassNames(own, className)} />
}

export const MwInputGroupButton = (props: ButtonProps) => (
  <Button type="button" variant="ghost" size="extra-small" {...props} />
)

const innerCorner = (inset: string) => ({
  '--mw-inner-radius': `calc(${cornerTokens.cornerMedium} - ${inset} - ${strokeTokens.widthHairline})`,
})

const sizes = stylex.create({
  small: { height: dimensionTokens.heightSmall, ...innerCorner(spaceTokens.size0_5) },
  medium: { height: dimensionTokens.heightMedium, ...innerCorner(spaceTokens.size1) },
  large: { height: dimensionTokens.heightLarge, ...innerCorner(spaceTokens.size1) },
})

const HOVERED = ':is(:hover, [data-preview~="hover"]):not(:has(:disabled))'
const HOLDS_BUTTON = ':has(button)'

const styles = stylex.create({
  group: {
    alignItems: 'center',
    boxShadow: { default: 'none', ':has([aria-invalid="true"], [data-invalid])': shadowTokens.outlineInvalid },
    display: 'flex',
    minWidth: 0,
    opacity: { default: 1, ':has(input:disabled)': opacityTokens.contentDisabled },
    position: 'relative',
    width: '100%',
  },
  quiet: {
    backdropFilter: 'none',
    backgroundColor: {
      default: colorTokens.backgroundNeutralTint,
      [HOVERED]: colorTokens.backgroundNeutralTintHover,
    },
    borderColor: 'transparent',
  },
  input: {
    '::-webkit-search-cancel-button': {
      // A button beside it clears the text.
      display: { default: null, ':has(~ * button)': 'none' },
    },
    alignSelf: 'baseline',
    backgroundColor: 'transparent',
    borderStyle: 'none',
    flexBasis: 0,
    flexGrow: 1,
    height: '100%',
    margin: 0,
    minWidth: 0,
    outline: 'none',
    paddingBlock: 0,
    paddingInline: spaceTokens.paddingControl,
  },
  addon: {
    alignItems: 'center',
    // Text stands on the line of what is typed.
    alignSelf: { default: 'center', ':not(:has(svg, img, button))': 'baseline' },
    color: colorTokens.textMuted,
    cursor: 'text',
    display: 'flex',
    flexShrink: 0,
    gap: spaceTokens.size1,
    userSelect: 'none',
  },
})

const addons = stylex.create({
  'inline-start': { order: -1, paddingInlineStart: spaceTokens.size2 },
  'inline-end': {
    order: 1,
    paddingInlineEnd: { default: spaceTokens.paddingControl, [HOLDS_BUTTON]: spaceTokens.size1 },
  },
})
const addonsInSmall = stylex.create({
  'inline-start': {},
  'inline-end': {
    paddingInlineEnd: { default: spaceTokens.paddingControl, [HOLDS_BUTTON]: spaceTokens.size0_5 },
  },
})
