import * as stylex from '@stylexjs/stylex'
import { joinClassNames } from '../styles/class-names.ts'
import type { ElementProps, Tag } from '../styles/element-props.ts'
import { colorTokens } from '../tokens/tokens.stylex.ts'
import { typography, type TypographyVariant } from './typography.ts'

type TextProps = { readonly variant?: TypographyVariant; readonly muted?: boolean; readonly className?: string }

/** Text in one of the text styles. */
export const Text = <As extends Tag = 'span'>(props: ElementProps<As, TextProps>) => text(props)

/** What is less important than the text around it. */
export const MutedText = <As extends Tag = 'span'>(props: ElementProps<As, Omit<TextProps, 'muted'>>) =>
  text({ ...props, muted: true })

/** A small fact beside or below what it is about. */
export const Meta = <As extends Tag = 'span'>(props: ElementProps<As, Pick<TextProps, 'className'>>) =>
  text({ ...props, variant: 'metadata', muted: true })

/** The smallest text: what a part counts, or where it comes from. */
export const Caption = <As extends Tag = 'span'>(props: ElementProps<As, Pick<TextProps, 'className'>>) =>
  text({ ...props, variant: 'caption', muted: true })

/** A quiet paragraph: a hint, how something goes, or that there is nothing. */
export const Note = (props: ElementProps<'p', Pick<TextProps, 'className'>>) => text({ ...props, as: 'p', muted: true })

/** What a whole page is about. */
export const PageTitle = (props: ElementProps<'h1', Pick<TextProps, 'className'>>) =>
  text({ ...props, as: 'h1', variant: 'pageTitle' })

function text(props: TextProps & { readonly as?: Tag }) {
  const { as: Element = 'span', variant = 'body', muted = false, className, ...rest } = props
  const isFigure = variant === 'metadata' || variant === 'caption'
  const { className: own } = stylex.props(
    styles.text,
    typography[variant],
    isFigure && styles.figures,
    muted && styles.muted,
  )
  return <Element {...rest} className={joinClassNames(own, className)} />
}

const styles = stylex.create({
  text: { margin: 0, minWidth: 0, overflowWrap: 'anywhere' },
  // Digits keep their places while a number changes.
  figures: { fontVariantNumeric: 'tabular-nums' },
  muted: { color: colorTokens.textMuted },
})
