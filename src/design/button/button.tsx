import * as stylex from '@stylexjs/stylex'
import { type ReactNode, useContext } from 'react'
import { ButtonRoot, type ButtonRootProps } from '#kit/controls/button/button-root.tsx'
import { mergeClassName } from '../styles/class-names.ts'
import { focusStyles } from '../styles/focus-styles.ts'
import { typography } from '../type/typography.ts'
import { accentGhost, tones, variants } from './button-colors.ts'
import { ButtonGroupContext } from './button-group.tsx'
import { alignments, common, sizes } from './button-styles.ts'
import { mwWrapButtonText } from './button-text.tsx'
import { withPendingMinimum } from './pending-minimum.ts'

type Look = {
  readonly variant?: keyof typeof variants
  readonly size?: keyof typeof sizes
  readonly align?: keyof typeof alignments
  readonly tone?: keyof typeof tones
}
export type ButtonProps = ButtonRootProps & Look

/** A push button. It waits for a promise that `onClick` gives, and shows an `MwButtonSpinner` in it meanwhile. */
export function Button(props: ButtonProps) {
  const { variant, size, align, tone, className, children, onClick, ...rest } = props
  const isJoined = useContext(ButtonGroupContext)
  const own = classNameOf({ variant, size, align, tone }, isJoined)
  const content = (given: ReactNode) => mwWrapButtonText(given, size !== 'inline')
  return (
    <ButtonRoot {...rest} onClick={onClick && withPendingMinimum(onClick)} className={mergeClassName(own, className)}>
      {typeof children === 'function' ? state => content(children(state)) : content(children)}
    </ButtonRoot>
  )
}

/** The other choice, beside the main one. */
export const OutlineButton = (props: ButtonProps) => <Button variant="outline" {...props} />

/** Beside the text or in the row that it belongs to. */
export const SmallButton = (props: ButtonProps) => <Button variant="outline" size="small" {...props} />

/** A small button without a frame, for what is rarely needed. */
export const QuietButton = (props: ButtonProps) => <Button variant="ghost" size="small" {...props} />

function classNameOf(look: Look, isJoined: boolean) {
  const { variant = 'primary', size = 'medium', align = 'center', tone = 'default' } = look
  const isQuiet = (variant === 'ghost' || variant === 'link') && QUIET_SIZES.has(size)
  return stylex.props(
    size !== 'inline' && typography[size === 'extra-small' ? 'caption' : align === 'center' ? 'label' : 'body'],
    common.button,
    focusStyles.ring,
    variants[variant],
    isQuiet && common.quiet,
    sizes[size],
    alignments[align],
    tones[tone],
    tone === 'accent' && variant === 'ghost' && accentGhost,
    isJoined && common.joined,
  ).className
}

const QUIET_SIZES: ReadonlySet<keyof typeof sizes> = new Set(['medium', 'small', 'extra-small'])
