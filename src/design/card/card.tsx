import * as stylex from '@stylexjs/stylex'
import { type ComponentProps, type CSSProperties, type ReactElement, type ReactNode, useId } from 'react'
import type { AnyProps } from '#kit/core/react/merge-props.ts'
import { renderElement } from '#kit/core/react/render-element.ts'
import { joinClassNames } from '../styles/class-names.ts'
import { cornerStyles } from '../styles/corner-styles.ts'
import { stretchedStyles } from '../styles/stretched-styles.ts'
import { styled } from '../styles/styled.tsx'
import { cardMarker } from '../tokens/markers.stylex.ts'
import { textTrim } from '../type/text-styles.ts'
import { typography } from '../type/typography.ts'
import { cards, materials, paddings, parts } from './card-styles.ts'
import { canRefract, LiquidFilter } from './liquid-filter.tsx'

type CardProps = ComponentProps<'div'> & {
  /** What the card is made of; true is "base". */
  readonly glass?: boolean | keyof typeof materials
  /** Without a shadow. */
  readonly flat?: boolean
  readonly variant?: 'default' | 'placeholder' | 'soft'
  readonly padding?: keyof typeof paddings
}

/** A raised surface. With an `MwCardTrigger` inside, all of it can be pressed. */
export function Card(props: CardProps) {
  const { glass = false, flat = false, variant = 'default', padding, className, style, children, ...rest } = props
  const material = glass === true ? 'base' : glass || undefined
  const filterId = `mw-liquid-${useId().replaceAll(':', '')}`
  const isLiquid = material === 'liquid'
  const { className: own } = stylex.props(
    typography.body,
    cards.card,
    cornerStyles.smooth,
    cardMarker,
    flat && cards.flat,
    padding && paddings[padding],
    material && [materials[material], cards.glass],
    variant !== 'default' && cards[variant],
  )
  const filter = isLiquid && canRefract() ? { '--mw-liquid-filter': `url(#${filterId})` } : {}
  return (
    <div
      data-glass-material={material}
      {...rest}
      className={joinClassNames(own, className)}
      style={{ ...(filter as CSSProperties), ...style }}
    >
      {isLiquid && <LiquidFilter id={filterId} />}
      {children}
    </div>
  )
}

type TriggerProps = ComponentProps<'button'> & {
  readonly render?: ReactElement | ((props: AnyProps) => ReactNode)
}

/** Is pressed wherever its card is pressed, except on the card's other buttons. */
export const MwCardTrigger = ({ render, className, ...rest }: TriggerProps) =>
  renderElement(
    'button',
    {
      type: render ? undefined : 'button',
      'data-slot': 'card-trigger',
      ...rest,
      className: joinClassNames(trigger, className),
    },
    render,
    {},
  )

export const MwCardHeader = styled('div', () => stylex.props(parts.header))
export const MwCardTitle = styled('div', () => stylex.props(typography.title, textTrim.trim))
export const MwCardDescription = styled('div', () => stylex.props(typography.body, parts.description, textTrim.trim))
export const MwCardBody = styled('div', () => stylex.props(parts.body))
export const MwCardFooter = styled('div', () => stylex.props(parts.footer))

const { className: trigger } = stylex.props(stretchedStyles.over, parts.trigger)
