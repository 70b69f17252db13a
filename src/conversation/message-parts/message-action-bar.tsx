import * as stylex from '@stylexjs/stylex'
import { type KeyboardEvent, useContext, useLayoutEffect, useRef, useState } from 'react'
import { type ButtonProps } from '#design/button/button.tsx'
import { IconButton } from '#design/button/icon-button.tsx'
import { type IconName } from '#design/icons/icon.tsx'
import { MwMenuContent } from '#design/menus/menu.tsx'
import { hairlines } from '#design/styles/hairlines.ts'
import { shadowTokens } from '#design/tokens/component-tokens.stylex.ts'
import { rowMarker } from '#design/tokens/markers.stylex.ts'
import { colorTokens, cornerTokens, motionTokens, spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { MenuTrigger } from '#kit/menus/menu/menu-parts.tsx'
import { MenuRoot } from '#kit/menus/menu/menu-root.tsx'
import { EmojiPicker } from '../emoji/emoji-picker.tsx'
import { NearContext } from '../message-row/row-contexts.ts'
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

/**
 * Lies over the corner of the message that the pointer is on. Its menu is the tab stop; the arrow keys reach the rest.
 * Most messages are only read, so the buttons may sleep until somebody comes near.
 */
export function MessageActionBar(actions: MessageActionBarProps) {
  const isNear = useContext(NearContext)
  const { label, continued = false, onReact, more } = actions
  const button = { label, tabIndex: more.length > 0 ? -1 : 0 }
  const [isReached, setReached] = useState(false)
  const [isOpen, setOpen] = useState(false)
  const bar = useRef<HTMLDivElement>(null)
  const isAwake = isNear || isReached || isOpen
  useLayoutEffect(() => {
    if (isReached && document.activeElement === bar.current) bar.current?.querySelector<HTMLElement>(STOP)?.focus()
  }, [isReached])
  return (
    <div
      ref={bar}
      role="toolbar"
      aria-label={label ? `Actions: ${label}` : 'Actions'}
      tabIndex={isAwake ? -1 : 0}
      onFocus={() => setReached(true)}
      onBlur={({ currentTarget, relatedTarget }) => {
        // The focus comes back from another window, and from a dialog, below which the page is inert.
        const isInside = currentTarget.contains(relatedTarget ?? document.activeElement)
        if (!isInside && !currentTarget.closest('[inert]')) setReached(false)
      }}
      onKeyDown={moveFocus}
      {...stylex.props(
        hairlines.around,
        styles.bar,
        continued && styles.higher,
        isOpen && styles.kept,
        !isAwake && styles.asleep,
      )}
    >
      {isAwake && actions.onStop && <BarButton {...button} name="Stop" icon="stop" onClick={actions.onStop} />}
      {onReact && <QuickReactionRow {...button} onReact={onReact} asleep={!isAwake} />}
      {isAwake && <Buttons {...actions} button={button} onOpenChange={setOpen} />}
    </div>
  )
}

const STOP = 'button:not([tabindex="-1"])'

type ButtonsProps = MessageActionBarProps & {
  /** What all buttons have in common. */
  readonly button: Pick<BarButtonProps, 'label' | 'tabIndex'>
  readonly onOpenChange: (open: boolean) => void
}

function Buttons(props: ButtonsProps) {
  const { button, onReact, onReply, onThread, threaded = false, onEdit, more, onOpenChange } = props
  return (
    <>
      {onReact && (
        <EmojiPicker onPick={onReact} onOpenChange={onOpenChange}>
          <BarButton {...button} name="Add reaction" icon="emoji" />
        </EmojiPicker>
      )}
      {onReply && <BarButton {...button} name="Reply" icon="reply" onClick={onReply} />}
      {onEdit && <BarButton {...button} name="Edit" icon="edit" onClick={onEdit} />}
      {!onEdit && onThread && (
        <BarButton {...button} name={threaded ? 'Open thread' : 'Create thread'} icon="thread" onClick={onThread} />
      )}
      {more.length > 0 && <MoreMenu items={more} label={button.label} onOpenChange={onOpenChange} />}
    </>
  )
}

type BarButtonProps = ButtonProps & {
  readonly name: string
  readonly icon: IconName
  readonly label: string | undefined
}

const BarButton = ({ name, icon, label, ...rest }: BarButtonProps) => (
  <IconButton icon={icon} title={name} aria-label={label ? `${name}: ${label}` : name} {...rest} />
)

type MoreMenuProps = {
  readonly items: readonly MessageMenuItem[]
  readonly label: string | undefined
  readonly onOpenChange: (open: boolean) => void
}

function MoreMenu({ items, label, onOpenChange }: MoreMenuProps) {
  const trigger = useRef<HTMLButtonElement>(null)
  /** An action may have moved the focus, such as into the composer. */
  const focusAfter = () => {
    const focused = document.activeElement
    const isElsewhere = focused instanceof HTMLElement && focused !== document.body && !focused.closest('[role="menu"]')
    return isElsewhere ? focused : trigger.current
  }
  return (
    <MenuRoot onOpenChange={onOpenChange}>
      <MenuTrigger render={<BarButton ref={trigger} name="More" icon="more" label={label} tabIndex={0} />} />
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
/** A closed menu gives the focus back, also to a message that the pointer has left. */
const KEYBOARD_FOCUS = ':is(:focus-visible, :has(:focus-visible))'

/** There the message's time reaches below the bar. */
const NARROW = '@container message-row (max-width: 30rem)'
const ABOVE = `calc(${spaceTokens.size8} * -1)`

const styles = stylex.create({
  bar: {
    alignItems: 'center',
    backgroundColor: colorTokens.backgroundRaised,
    borderRadius: cornerTokens.cornerLarge,
    boxShadow: shadowTokens.elevationSmall,
    display: 'flex',
    insetBlockStart: { default: `calc(${spaceTokens.size4} * -1)`, [NARROW]: ABOVE },
    insetInlineEnd: spaceTokens.size4,
    opacity: { default: 0, [stylex.when.ancestor(HOVERED, rowMarker)]: 1, [KEYBOARD_FOCUS]: 1 },
    padding: spaceTokens.size0_5,
    pointerEvents: { default: 'none', [stylex.when.ancestor(HOVERED, rowMarker)]: 'auto', [KEYBOARD_FOCUS]: 'auto' },
    position: 'absolute',
    transitionDuration: motionTokens.durationFast,
    transitionProperty: 'opacity',
    userSelect: 'none',
    zIndex: 2,
  },
  higher: { insetBlockStart: { default: `calc(${spaceTokens.size6} * -1)`, [NARROW]: ABOVE } },
  kept: { opacity: 1, pointerEvents: 'auto' },
  asleep: { transitionProperty: 'none' },
})
