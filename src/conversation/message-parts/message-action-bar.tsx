import * as stylex from '@stylexjs/stylex'
import { type KeyboardEvent, type ReactNode, useRef, useState } from 'react'
import { Button, type ButtonProps } from '#design/button/button.tsx'
import { type IconName, MwIcon } from '#design/icons/icon.tsx'
import { MwMenuContent } from '#design/menus/menu.tsx'
import { shadowTokens } from '#design/tokens/component-tokens.stylex.ts'
import { rowMarker } from '#design/tokens/markers.stylex.ts'
import { colorTokens, cornerTokens, motionTokens, spaceTokens, strokeTokens } from '#design/tokens/tokens.stylex.ts'
import { MenuTrigger } from '#kit/menus/menu/menu-parts.tsx'
import { MenuRoot } from '#kit/menus/menu/menu-root.tsx'
import { EmojiPicker } from '../emoji/emoji-picker.tsx'
import { type MessageMenuItem, MessageMenuItems } from './message-menu.tsx'
import { QuickReactionRow } from './quick-reaction-row.tsx'

type MessageActionBarProps = {
  /** Which message it acts on. */
  readonly label?: string
  /** The message has no line with its author's name, so that there is less room. */
  readonly continued?: boolean
  readonly onReact?: (emoji: string) => void
  readonly onReply?: () => void
  readonly onThread?: () => void
  /** The message has a thread already. */
  readonly threaded?: boolean
  readonly onEdit?: () => void
  readonly onStop?: () => void
  readonly more: readonly MessageMenuItem[]
}

/** Lies over the corner of the message that the pointer is on. Its menu is the tab stop; the arrow keys reach the rest. */
export function MessageActionBar(props: MessageActionBarProps) {
  const { label, continued = false, onReact, onReply, onThread, threaded = false, onEdit, onStop, more } = props
  const [isPicking, setPicking] = useState(false)
  const [isMenuOpen, setMenuOpen] = useState(false)
  const tabIndex = more.length > 0 ? -1 : undefined
  const action = (name: string, icon: IconName, onClick: () => void) => (
    <BarButton name={name} label={label} tabIndex={tabIndex} onClick={onClick}>
      <MwIcon name={icon} />
    </BarButton>
  )
  return (
    <div
      role="toolbar"
      aria-label={label ? `Actions: ${label}` : 'Actions'}
      onKeyDown={moveFocus}
      {...stylex.props(styles.bar, continued && styles.higher, (isPicking || isMenuOpen) && styles.kept)}
    >
      {onStop && action('Stop', 'stop', onStop)}
      {onReact && (
        <>
          <QuickReactionRow onReact={onReact} label={label} tabIndex={tabIndex} />
          <EmojiPicker onPick={onReact} open={isPicking} onOpenChange={setPicking}>
            <BarButton name="Add reaction" label={label} tabIndex={tabIndex}>
              <MwIcon name="emoji" />
            </BarButton>
          </EmojiPicker>
        </>
      )}
      {onReply && action('Reply', 'reply', onReply)}
      {onEdit && action('Edit', 'edit', onEdit)}
      {!onEdit && onThread && action(threaded ? 'Open thread' : 'Create thread', 'thread', onThread)}
      {more.length > 0 && <MoreMenu items={more} label={label} open={isMenuOpen} onOpenChange={setMenuOpen} />}
    </div>
  )
}

type BarButtonProps = ButtonProps & {
  readonly name: string
  readonly label: string | undefined
  readonly children: ReactNode
}

const BarButton = ({ name, label, ...rest }: BarButtonProps) => (
  <Button variant="ghost" size="icon-small" title={name} aria-label={label ? `${name}: ${label}` : name} {...rest} />
)

type MoreMenuProps = {
  readonly items: readonly MessageMenuItem[]
  readonly label: string | undefined
  readonly open: boolean
  readonly onOpenChange: (open: boolean) => void
}

function MoreMenu({ items, label, open, onOpenChange }: MoreMenuProps) {
  const trigger = useRef<HTMLButtonElement>(null)
  /** An action may have moved the focus, such as into the composer. */
  const focusAfter = () => {
    const focused = document.activeElement
    const isElsewhere = focused instanceof HTMLElement && focused !== document.body && !focused.closest('[role="menu"]')
    return isElsewhere ? focused : trigger.current
  }
  return (
    <MenuRoot open={open} onOpenChange={onOpenChange}>
      <MenuTrigger
        render={
          <BarButton ref={trigger} name="More" label={label}>
            <MwIcon name="more" />
          </BarButton>
        }
      />
      <MwMenuContent align="end" finalFocus={focusAfter}>
        <MessageMenuItems items={items} />
      </MwMenuContent>
    </MenuRoot>
  )
}

const STEPS: Readonly<Record<string, number>> = { ArrowLeft: -1, ArrowRight: 1 }

function moveFocus(event: KeyboardEvent<HTMLElement>) {
  const { key, currentTarget, target } = event
  const buttons = Array.from(currentTarget.querySelectorAll('button'))
  const index = buttons.indexOf(target as HTMLButtonElement)
  const step = STEPS[key]
  if (index < 0 || step === undefined) return
  const isMirrored = currentTarget.matches(':dir(rtl)')
  buttons.at((index + (isMirrored ? -step : step)) % buttons.length)?.focus()
  event.preventDefault()
}

const HOVERED = ':is(:hover, [data-preview~="hover"])'

const styles = stylex.create({
  bar: {
    alignItems: 'center',
    backgroundColor: colorTokens.backgroundRaised,
    borderColor: colorTokens.borderDefault,
    borderRadius: cornerTokens.cornerLarge,
    borderStyle: 'solid',
    borderWidth: strokeTokens.widthHairline,
    boxShadow: shadowTokens.elevationSmall,
    display: 'flex',
    insetBlockStart: `calc(${spaceTokens.size4} * -1)`,
    insetInlineEnd: spaceTokens.size4,
    opacity: { default: 0, [stylex.when.ancestor(HOVERED, rowMarker)]: 1, ':focus-within': 1 },
    padding: spaceTokens.size0_5,
    pointerEvents: { default: 'none', [stylex.when.ancestor(HOVERED, rowMarker)]: 'auto', ':focus-within': 'auto' },
    position: 'absolute',
    transitionDuration: motionTokens.durationFast,
    transitionProperty: 'opacity',
    zIndex: 2,
  },
  higher: { insetBlockStart: `calc(${spaceTokens.size6} * -1)` },
  kept: { opacity: 1, pointerEvents: 'auto' },
})
