import * as stylex from '@stylexjs/stylex'
import { createContext, useContext, type ComponentProps } from 'react'
import {
  CommandEmpty,
  CommandGroupLabel,
  CommandInput,
  CommandItem,
  CommandList,
  CommandRoot,
  CommandSeparator,
} from '#kit/collections/command/command-parts.tsx'
import { DialogBackdrop, DialogContent } from '#kit/overlays/dialog/dialog-parts.tsx'
import { mergeClassName } from '../styles/class-names.ts'
import { focusStyles } from '../styles/focus-styles.ts'
import { hairlines } from '../styles/hairlines.ts'
import { keyboardFocusProps } from '../styles/keyboard-focus.ts'
import { styled } from '../styles/styled.tsx'
import { surfaceStyles } from '../styles/surface-styles.ts'
import {
  colorTokens,
  cornerTokens,
  dimensionTokens,
  opacityTokens,
  spaceTokens,
  strokeTokens,
} from '../tokens/tokens.stylex.ts'
import { typography } from '../type/typography.ts'
import { menuRule } from './menu-rule.ts'

/** Whether a dialog around the command draws its surface. */
const IsFramed = createContext(false)

/** A search field above the list of what it finds. */
export function Command({ className, ...rest }: ComponentProps<typeof CommandRoot>) {
  const own = useContext(IsFramed) ? framedRoot : floatingRoot
  return <CommandRoot {...rest} className={mergeClassName(own, className)} />
}

export const MwCommandDialog = ({ className, children, ...rest }: ComponentProps<typeof DialogContent>) => (
  <IsFramed value={true}>
    <DialogBackdrop className={backdrop} />
    <DialogContent {...rest} className={mergeClassName(dialog, className)}>
      {children}
    </DialogContent>
  </IsFramed>
)

type InputProps = ComponentProps<typeof CommandInput> & Pick<ComponentProps<'input'>, 'onFocus' | 'onBlur'>

export const MwCommandInput = ({ className, onFocus, onBlur, ...rest }: InputProps) => (
  <CommandInput {...rest} {...keyboardFocusProps({ onFocus, onBlur })} className={mergeClassName(input, className)} />
)

export const MwCommandList = styled(CommandList, () => stylex.props(styles.list))

export const MwCommandEmpty = styled(CommandEmpty, () => stylex.props(typography.body, styles.empty))

export const MwCommandGroupLabel = styled(CommandGroupLabel, () =>
  stylex.props(typography.compactLabel, styles.groupLabel),
)

export const MwCommandOption = styled(CommandItem, () => stylex.props(surfaceStyles.item))

export const MwCommandSeparator = styled(CommandSeparator, () => stylex.props(menuRule))

const AFTER_EMPTY = ':is([data-empty] ~ *)'
const DISABLED = ':is(:disabled, [data-disabled]:not([data-disabled="false"]))'

const styles = stylex.create({
  root: { display: 'flex', flexDirection: 'column', minWidth: 0, overflow: 'hidden', padding: 0, width: '100%' },
  floating: { maxWidth: dimensionTokens.widthCommand },
  dialog: {
    height: 'fit-content',
    inset: 0,
    insetBlockEnd: spaceTokens.size4,
    // A sixth of the window, so that the field stays in its place while the list grows and shrinks.
    insetBlockStart: '16.6667dvh',
    marginBlock: 0,
    marginInline: 'auto',
    maxHeight: `calc(100dvh - 16.6667dvh - ${spaceTokens.size4})`,
    overflow: 'hidden',
    padding: 0,
    position: 'fixed',
    width: `min(${dimensionTokens.widthCommand}, 100dvw - ${spaceTokens.size8})`,
  },
  input: {
    '::placeholder': { color: colorTokens.textMuted },
    backgroundColor: 'transparent',
    borderBlockStartStyle: 'none',
    borderInlineStyle: 'none',
    caretColor: colorTokens.backgroundAccent,
    color: colorTokens.textDefault,
    flexShrink: 0,
    height: dimensionTokens.heightLarge,
    opacity: { default: 1, [DISABLED]: opacityTokens.contentDisabled },
    outline: 'none',
    paddingBlock: 0,
    paddingInline: spaceTokens.size3,
    width: '100%',
  },
  list: {
    '--mw-inner-radius': `calc(${cornerTokens.cornerLarge} - ${spaceTokens.size1} - ${strokeTokens.widthHairline})`,
    maskImage: `linear-gradient(to bottom, black calc(100% - ${spaceTokens.size4}), transparent)`,
    maxHeight: dimensionTokens.heightCommandListMaximum,
    minHeight: 0,
    overflowY: 'auto',
    overscrollBehavior: 'contain',
    paddingBlockEnd: { default: spaceTokens.size4, [AFTER_EMPTY]: 0 },
    paddingBlockStart: { default: spaceTokens.size1, [AFTER_EMPTY]: 0 },
    paddingInline: { default: spaceTokens.size1, [AFTER_EMPTY]: 0 },
    scrollPaddingBlock: spaceTokens.size4,
  },
  empty: {
    color: colorTokens.textMuted,
    padding: { default: 0, ':is([data-empty])': `calc(${spaceTokens.size4} + ${spaceTokens.size1})` },
    textAlign: 'center',
  },
  groupLabel: { color: colorTokens.textMuted, padding: spaceTokens.size2 },
})

const { className: floatingRoot } = stylex.props(
  surfaceStyles.popup,
  styles.root,
  styles.floating,
  focusStyles.textWithin,
)
const { className: framedRoot } = stylex.props(typography.body, styles.root)
const { className: backdrop } = stylex.props(surfaceStyles.backdrop)
const { className: dialog } = stylex.props(surfaceStyles.modal, styles.dialog)
const { className: input } = stylex.props(typography.input, hairlines.below, styles.input)
