import * as stylex from '@stylexjs/stylex'
import { type ComponentProps, useContext } from 'react'
import { Button, type ButtonProps } from '#design/button/button.tsx'
import { joinClassNames, mergeClassName } from '#design/styles/class-names.ts'
import { focusStyles } from '#design/styles/focus-styles.ts'
import { scrimStyles } from '#design/styles/scrim-styles.ts'
import { stretchedStyles } from '#design/styles/stretched-styles.ts'
import { styled } from '#design/styles/styled.tsx'
import { typography } from '#design/type/typography.ts'
import { ButtonRoot } from '#kit/controls/button/button-root.tsx'
import { FileItemContext, type FileItemLook, OnPictureContext } from './file-item-context.ts'
import { items, medias, parts, sizes, texts } from './file-item-styles.ts'

/** A file as a row, or upright as a tile. */
export function FileItem(props: ComponentProps<'div'> & Partial<FileItemLook>) {
  const { state = 'done', size = 'medium', orientation = 'horizontal', className, ...rest } = props
  const { className: own } = stylex.props(
    items.item,
    sizes[size],
    orientation === 'vertical' && items.vertical,
    state === 'idle' && items.idle,
    state === 'error' && items.error,
  )
  return (
    <FileItemContext value={{ state, size, orientation }}>
      <div data-state={state} {...rest} className={joinClassNames(own, className)} />
    </FileItemContext>
  )
}

/** An icon or a small picture. */
export function FileItemMedia({ className, ...rest }: ComponentProps<'div'>) {
  const { state, size, orientation } = useContext(FileItemContext)
  const { className: own } = stylex.props(
    parts.media,
    medias[size],
    orientation === 'vertical' && parts.mediaAbove,
    state === 'error' && parts.mediaError,
  )
  return <div {...rest} className={joinClassNames(own, className)} />
}

export const FileItemBody = styled('div', () => stylex.props(parts.body))

/** On one line. It pulses while work is under way. */
export function FileItemName({ className, ...rest }: ComponentProps<'span'>) {
  const { state } = useContext(FileItemContext)
  const isWorking = state === 'uploading' || state === 'processing'
  const { className: own } = stylex.props(typography.itemTitle, texts.name, isWorking && texts.working)
  return <span {...rest} className={joinClassNames(own, className)} />
}

export function FileItemDescription({ className, ...rest }: ComponentProps<'span'>) {
  const { state } = useContext(FileItemContext)
  const { className: own } = stylex.props(typography.caption, texts.description, state === 'error' && texts.error)
  return <span {...rest} className={joinClassNames(own, className)} />
}

export function FileItemActions({ className, ...rest }: ComponentProps<'div'>) {
  const { orientation } = useContext(FileItemContext)
  const { className: own } = stylex.props(parts.actions, orientation === 'vertical' && parts.actionsAbove)
  return <div {...rest} className={joinClassNames(own, className)} />
}

export function FileItemAction({ variant = 'ghost', size = 'icon-extra-small', className, ...rest }: ButtonProps) {
  return useContext(OnPictureContext) ? (
    <ButtonRoot {...rest} className={mergeClassName(disc, className)} />
  ) : (
    <Button {...rest} variant={variant} size={size} className={className} />
  )
}

/** Covers the item, so that a press anywhere opens the file. It holds the file's name, and needs one of its own. */
export const FileItemOpen = styled(ButtonRoot, () => stylex.props(stretchedStyles.over, parts.cover))

/** Tiles beside each other, which scroll sideways. */
export const FileItemGroup = styled('div', () => stylex.props(parts.group))

const { className: disc } = stylex.props(focusStyles.ring, scrimStyles.disc, parts.disc)
