import * as stylex from '@stylexjs/stylex'
import { isValidElement, type ComponentProps } from 'react'
import { ToastAction, ToastClose, ToastDescription, ToastTitle } from '#kit/overlays/toast/toast-parts.tsx'
import type { ToastRecord, ToastType } from '#kit/overlays/toast/toast-record.ts'
import { variants } from '../button/button-colors.ts'
import { Button, type ButtonProps, SmallButton } from '../button/button.tsx'
import { type IconName, MwIcon } from '../icons/icon.tsx'
import { mergeClassName } from '../styles/class-names.ts'
import { focusStyles } from '../styles/focus-styles.ts'
import { spinning } from '../styles/motion-styles.ts'
import { colorTokens, cornerTokens, dimensionTokens, motionTokens, spaceTokens } from '../tokens/tokens.stylex.ts'
import { typography } from '../type/typography.ts'

/** What a toast shows: a picture or the icon of its type, its texts and its buttons. */
export function ToastLayout({ toast }: { readonly toast: ToastRecord }) {
  const { type, data, action, cancel, dismissible } = toast
  return (
    <>
      <div {...stylex.props(styles.row)}>
        {isValidElement(data?.media) ? <span className={media}>{data.media}</span> : <TypeIcon type={type} />}
        <div {...stylex.props(styles.column)}>
          <div className={texts}>
            <ToastTitle className={title} />
            <ToastDescription className={description} />
          </div>
          {(action || cancel) && (
            <div {...stylex.props(styles.actions)}>
              {action && <ToastAction render={<Button variant={variantOf(data?.actionVariant)} size="small" />} />}
              {cancel && (
                <ToastClose action={cancel.onCancel} render={<SmallButton />}>
                  {cancel.label}
                </ToastClose>
              )}
            </div>
          )}
        </div>
      </div>
      {dismissible !== false && !cancel && <MwToastClose />}
    </>
  )
}

export const MwToastClose = ({ className, children, ...rest }: ComponentProps<typeof ToastClose>) => (
  <ToastClose aria-label="Dismiss notification" {...rest} className={mergeClassName(close, className)}>
    {children ?? <MwIcon name="close" size="small" />}
  </ToastClose>
)

function TypeIcon({ type }: { readonly type: ToastType }) {
  const icon = icons[type]
  if (!icon) return null
  const { className } = stylex.props(styles.badge, tones[type === 'default' ? 'info' : type])
  return (
    <span aria-hidden="true" data-type={type} className={className}>
      <MwIcon name={icon} size="small" weight="bold" className={type === 'loading' ? turning : undefined} />
    </span>
  )
}

const icons: { readonly [type in ToastType]?: IconName } = {
  success: 'check',
  error: 'close',
  warning: 'alert',
  info: 'alert',
  loading: 'spinner',
}

type Variant = ButtonProps['variant']
const isVariant = (name: unknown): name is Variant => typeof name === 'string' && Object.hasOwn(variants, name)
const variantOf = (name: unknown): Variant => (isVariant(name) ? name : 'outline')

/** Puts the first line level with the icon beside it and the close button. */
const HALF_OF_REST = `calc((${dimensionTokens.heightSmall} - 1lh) / 2)`
const HOVERED = ':is(:hover, :active, [data-preview~="hover"], [data-preview~="active"])'
const pop = stylex.keyframes({ from: { opacity: 0, scale: 0.5 } })

const styles = stylex.create({
  row: { alignItems: 'start', display: 'flex', gap: spaceTokens.size3 },
  media: {
    alignItems: 'center',
    display: 'flex',
    flexShrink: 0,
    justifyContent: 'center',
    minHeight: dimensionTokens.heightSmall,
    minWidth: dimensionTokens.heightSmall,
  },
  badge: {
    alignItems: 'center',
    animationDelay: motionTokens.durationStagger,
    animationDuration: motionTokens.durationEmphasis,
    animationFillMode: 'backwards',
    animationName: pop,
    animationTimingFunction: motionTokens.easingSpring,
    borderRadius: cornerTokens.cornerFull,
    display: 'flex',
    flexShrink: 0,
    height: dimensionTokens.heightSmall,
    justifyContent: 'center',
    width: dimensionTokens.heightSmall,
  },
  column: { display: 'grid', flexGrow: 1, gap: spaceTokens.size3, minWidth: 0 },
  texts: {
    display: 'grid',
    gap: spaceTokens.size1,
    paddingBlockEnd: { default: 0, ':last-child': HALF_OF_REST },
    paddingBlockStart: HALF_OF_REST,
  },
  description: {
    color: colorTokens.textMuted,
    marginBlockStart: { default: `calc(${spaceTokens.size3} - ${spaceTokens.size1})`, ':first-child': 0 },
  },
  actions: {
    display: 'flex',
    flexWrap: 'wrap',
    gap: spaceTokens.size2,
    justifyContent: 'start',
    marginBlockEnd: spaceTokens.size1,
  },
  close: {
    alignItems: 'center',
    backgroundColor: { default: 'transparent', [HOVERED]: colorTokens.backgroundNeutralTint },
    borderRadius: cornerTokens.cornerFull,
    borderStyle: 'none',
    color: { default: colorTokens.textMuted, [HOVERED]: colorTokens.textDefault },
    cursor: 'pointer',
    display: 'flex',
    height: dimensionTokens.heightSmall,
    insetBlockStart: spaceTokens.size1_5,
    insetInlineEnd: spaceTokens.size1_5,
    justifyContent: 'center',
    padding: 0,
    position: 'absolute',
    width: dimensionTokens.heightSmall,
  },
})

const tones = stylex.create({
  success: { backgroundColor: colorTokens.backgroundSuccess, color: colorTokens.textOnSuccess },
  error: { backgroundColor: colorTokens.backgroundDestructive, color: colorTokens.textOnDestructive },
  warning: { backgroundColor: colorTokens.backgroundWarning, color: colorTokens.textOnWarning },
  info: { backgroundColor: colorTokens.backgroundNeutralTint, color: colorTokens.textDefault },
  loading: { color: colorTokens.textMuted },
})

const { className: media } = stylex.props(styles.media)
const { className: texts } = stylex.props(typography.title, styles.texts)
const { className: title } = stylex.props(typography.title)
const { className: description } = stylex.props(typography.body, styles.description)
const { className: close } = stylex.props(styles.close, focusStyles.ring)
const { className: turning } = stylex.props(spinning)
