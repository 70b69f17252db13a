import * as stylex from '@stylexjs/stylex'
import type { ComponentProps, ReactElement, ReactNode } from 'react'
import type { AnyProps } from '#kit/core/react/merge-props.ts'
import { renderElement } from '#kit/core/react/render-element.ts'
import { joinClassNames } from '../styles/class-names.ts'
import { focusStyles } from '../styles/focus-styles.ts'
import { styled } from '../styles/styled.tsx'
import { typography } from '../type/typography.ts'
import { labelColor } from './label-color.ts'
import { MwTicketStatus, type TicketStatus } from './ticket-marks.tsx'
import { dots, labels, lists, properties, sizes, variants } from './ticket-styles.ts'

type Replacement = { readonly render?: ReactElement | ((props: AnyProps) => ReactNode) }

type PropertyProps = ComponentProps<'div'> &
  Replacement & {
    readonly variant?: keyof typeof variants
    readonly size?: keyof typeof sizes
    /** The property has no value yet. */
    readonly unset?: boolean
    readonly interactive?: boolean
  }

/** One property of a ticket. */
export function MwTicketProperty(props: PropertyProps) {
  const { variant = 'pill', size = 'medium', unset = false, interactive = false, render, className, ...rest } = props
  const { className: own } = stylex.props(
    typography[size === 'small' ? 'metadata' : 'navigation'],
    properties.property,
    variants[variant],
    sizes[size],
    interactive && [focusStyles.ring, properties.interactive],
    unset && properties.unset,
  )
  return renderElement('div', { ...rest, className: joinClassNames(own, className) }, render, {})
}

type LabelProps = Omit<ComponentProps<'div'>, 'children' | 'color'> & {
  readonly children: string
  /** Follows from the text when it isn't given. */
  readonly color?: keyof typeof dots
  readonly variant?: 'pill' | 'dot'
  readonly size?: keyof typeof sizes
}

export function MwTicketLabel(props: LabelProps) {
  const { children: text, color = labelColor(text), variant = 'pill', size, className, ...rest } = props
  const { className: dot } = stylex.props(labels.dot, dots[color])
  if (variant === 'dot') {
    return <div role="img" aria-label={text} title={text} {...rest} className={joinClassNames(dot, className)} />
  }
  return (
    <MwTicketProperty size={size} {...rest} className={className}>
      <span aria-hidden="true" className={dot} />
      <span {...stylex.props(labels.text)}>{text}</span>
    </MwTicketProperty>
  )
}

export const MwTicketKey = styled('span', () => stylex.props(typography.code, labels.key))

/** Tickets in columns: status, key, title and detail. */
export const MwTicketList = styled('ul', () => stylex.props(lists.list))

type ItemProps = ComponentProps<'li'> &
  Replacement & {
    readonly status: TicketStatus
    /** The whole row can be pressed. */
    readonly interactive?: boolean
  }

export function MwTicketListItem(props: ItemProps) {
  const { status, interactive = false, render, className, style, children, ...rest } = props
  const content = (
    <>
      <MwTicketStatus status={status} />
      {children}
    </>
  )
  const row = { 'data-status': status, className: joinClassNames(item, className), style }
  if (!interactive) {
    return (
      <li {...rest} {...row}>
        {content}
      </li>
    )
  }
  return <li {...row}>{renderElement('div', { ...rest, className: pressable, children: content }, render, {})}</li>
}

export const MwTicketTitle = styled('span', () => stylex.props(labels.text, lists.title))

export const MwTicketDetail = styled('span', () => stylex.props(typography.metadata, lists.detail))

const { className: item } = stylex.props(typography.body, lists.row, lists.item)
const { className: pressable } = stylex.props(focusStyles.ring, lists.row, lists.pressable)
