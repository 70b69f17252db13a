import * as stylex from '@stylexjs/stylex'
import type { ComponentProps, KeyboardEvent, ReactNode } from 'react'
import { focusStyles } from '#design/styles/focus-styles.ts'
import { spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { typography } from '#design/type/typography.ts'
import { ButtonRoot } from '#kit/controls/button/button-root.tsx'
import { emojiStyles } from './emoji-styles.ts'

type EmojiGridGroupProps = {
  readonly label: string
  readonly columns?: 6 | 7 | 8 | 9 | 10
  /** Buttons. */
  readonly children: ReactNode
}

/** A grid of emoji under its name, in which the arrow keys go from button to button. */
export function EmojiGridGroup({ label, columns = 8, children }: EmojiGridGroupProps) {
  const handleKey = (event: KeyboardEvent<HTMLElement>) => {
    const buttons = Array.from(event.currentTarget.querySelectorAll<HTMLElement>('button:enabled'))
    const current = buttons.findIndex(button => button === event.target)
    const target = current < 0 ? undefined : steppedTo(event.key, current, columns)
    if (target === undefined) return
    event.preventDefault()
    event.stopPropagation()
    buttons[Math.min(Math.max(target, 0), buttons.length - 1)]?.focus()
  }
  return (
    <div role="group" aria-label={label} onKeyDown={handleKey}>
      <div aria-hidden="true" className={heading}>
        {label}
      </div>
      <div {...stylex.props(styles.grid)} style={{ gridTemplateColumns: `repeat(${columns}, max-content)` }}>
        {children}
      </div>
    </div>
  )
}

function steppedTo(key: string, current: number, columns: number): number | undefined {
  if (key === 'ArrowLeft') return current - 1
  if (key === 'ArrowRight') return current + 1
  if (key === 'ArrowUp') return current - columns
  if (key === 'ArrowDown') return current + columns
  if (key === 'Home') return 0
  return key === 'End' ? Infinity : undefined
}

type EmojiImageButtonProps = Omit<ComponentProps<typeof ButtonRoot>, 'className'> & { readonly src?: string }

/** Shows a picture, or else its children. */
export const EmojiImageButton = ({ src, children, ...rest }: EmojiImageButtonProps) => (
  <ButtonRoot {...rest} className={button}>
    {src === undefined ? (
      children
    ) : (
      <img src={src} alt="" fetchPriority="high" draggable={false} {...stylex.props(emojiStyles.image)} />
    )}
  </ButtonRoot>
)

const styles = stylex.create({ grid: { display: 'grid', paddingInline: spaceTokens.size1 } })

const { className: heading } = stylex.props(typography.compactLabel, emojiStyles.heading)
const { className: button } = stylex.props(focusStyles.ring, emojiStyles.cell)
