import * as stylex from '@stylexjs/stylex'
import { type ComponentProps, type ReactElement, type ReactNode, useContext } from 'react'
import type { AnyProps } from '#kit/core/react/merge-props.ts'
import { renderElement } from '#kit/core/react/render-element.ts'
import { MwIcon, type MwIconProps } from '../icons/icon.tsx'
import { joinClassNames } from '../styles/class-names.ts'
import { cornerStyles } from '../styles/corner-styles.ts'
import { focusStyles } from '../styles/focus-styles.ts'
import { styled } from '../styles/styled.tsx'
import { typography } from '../type/typography.ts'
import { wrapTextRuns } from '../type/wrap-text-runs.ts'
import { ItemListContext, MwItemNestedContext } from './item-context.ts'
import { actions, indents, medias, rows, sizes, texts, variants } from './item-styles.ts'
import { iconMediaMarker } from './items.stylex.ts'

type Replacement = {
  /** The element in the place of the usual one, such as a button or a link. */
  readonly render?: ReactElement | ((props: AnyProps) => ReactNode)
}
type ItemProps = ComponentProps<'div'> &
  Replacement & {
    readonly variant?: keyof typeof variants
    readonly size?: keyof typeof sizes
    readonly selected?: boolean
    /** The whole row can be pressed. */
    readonly interactive?: boolean
    /** Without padding at its sides. */
    readonly flush?: boolean
  }

/** A row: a picture, a title with a description, and actions. */
export function Item(props: ItemProps) {
  const { variant = 'default', size = 'medium', selected = false, interactive = false, ...given } = props
  const isNested = useContext(MwItemNestedContext)
  const list = useContext(ItemListContext)
  const { flush = isNested, render, className, ...rest } = given
  const { className: own } = stylex.props(
    typography.navigation,
    rows.item,
    sizes[size],
    variants[variant],
    flush && rows.flush,
    interactive && [focusStyles.ring, rows.interactive, variant === 'muted' && rows.interactiveMuted],
    selected && rows.selected,
    list === 'bordered' && (interactive ? rows.wrapped : rows.bordered),
  )
  const element = {
    role: list && !interactive ? 'listitem' : undefined,
    'aria-current': selected ? 'true' : undefined,
    ...rest,
    className: joinClassNames(own, className),
  }
  const row = renderElement('div', element, render, {})
  if (!list || !interactive) return row
  // The row itself is a button or a link.
  return (
    <div role="listitem" {...stylex.props(list === 'bordered' && rows.wrapper)}>
      {row}
    </div>
  )
}

type MediaProps = ComponentProps<'div'> & {
  readonly variant?: 'default' | 'icon'
  /** "tall": as high as title and description together. */
  readonly size?: 'medium' | 'tall'
}

export function MwItemMedia({ variant = 'default', size = 'medium', className, ...rest }: MediaProps) {
  const isTile = variant === 'icon'
  const { className: own } = stylex.props(
    medias.media,
    isTile && [medias.tile, cornerStyles.tile, iconMediaMarker],
    isTile && size === 'tall' && medias.tall,
  )
  return <div data-slot="item-media" {...rest} className={joinClassNames(own, className)} />
}

export const MwItemContent = styled('div', () => stylex.props(texts.content), { 'data-slot': 'item-content' })

/** The plain icon with which a row begins. */
export const ItemIcon = (props: MwIconProps) => (
  <MwItemMedia>
    <MwIcon {...props} />
  </MwItemMedia>
)

type Wrap = {
  /** Long text takes several lines. */
  readonly wrap?: boolean
}

export function MwItemTitle({ wrap = false, className, children, ...rest }: ComponentProps<'div'> & Wrap) {
  const { className: own } = stylex.props(typography.itemTitle, texts.title, wrap && texts.wrappedTitle)
  return (
    <div data-slot="item-title" {...rest} className={joinClassNames(own, className)}>
      {wrap ? children : truncateText(children)}
    </div>
  )
}

export function MwItemDescription({ wrap = false, className, ...rest }: ComponentProps<'p'> & Wrap) {
  const { className: own } = stylex.props(typography.metadata, texts.description, wrap && texts.wrappedDescription)
  return <p {...rest} className={joinClassNames(own, className)} />
}

type TextProps = Wrap & { readonly title: ReactNode; readonly children?: ReactNode }

/** A row's title, and its description where it has one. */
export const ItemText = ({ title, wrap, children }: TextProps) => (
  <MwItemContent>
    <MwItemTitle wrap={wrap}>{title}</MwItemTitle>
    {children && <MwItemDescription wrap={wrap}>{children}</MwItemDescription>}
  </MwItemContent>
)

type ActionsProps = ComponentProps<'div'> & {
  /** In a narrow row they take a line of their own. */
  readonly stack?: boolean
}

export function MwItemActions({ stack = false, className, ...rest }: ActionsProps) {
  const { className: own } = stylex.props(typography.metadata, actions.actions, stack && actions.stacked)
  return (
    <div data-slot={stack ? 'item-actions-stack' : undefined} {...rest} className={joinClassNames(own, className)} />
  )
}

type IndentProps = ComponentProps<'div'> & Replacement & { readonly flushEnd?: boolean }

/** Text below a row, where the row's text begins. */
export function MwItemIndent({ flushEnd = false, render, className, ...rest }: IndentProps) {
  const { className: own } = stylex.props(indents.indent, flushEnd && indents.flushEnd)
  const element = { 'data-slot': 'item-indent', ...rest, className: joinClassNames(own, className) }
  return renderElement('div', element, render, {})
}

/** Cuts long text off, so that what stands beside it keeps its size. */
export const truncateText = (children: ReactNode) =>
  wrapTextRuns(children, (text, key) => (
    <span key={key} dir="auto" className={truncated}>
      {text}
    </span>
  ))

const { className: truncated } = stylex.props(texts.truncated)
