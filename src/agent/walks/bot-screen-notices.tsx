import * as stylex from '@stylexjs/stylex'
import { useEffect, useRef, useState } from 'react'
import { Button, QuietButton, SmallButton } from '#design/button/button.tsx'
import { IconButton } from '#design/button/icon-button.tsx'
import { registerPersistentElement } from '#kit/behaviours/persistent-elements.ts'
import { resetPopoverStyles } from '#kit/behaviours/popover-reset.ts'
import { useShortcut, useShortcutHint } from '#kit/core/react/use-shortcut.ts'
import { hideFromTopLayer, showInTopLayer } from '#kit/overlays/popup/top-layer.ts'
import { MwIcon } from '#design/icons/icon.tsx'
import { Presence, PresenceItem } from '#design/motion/presence.tsx'
import { surfaceStyles } from '#design/styles/surface-styles.ts'
import { dimensionTokens, spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { KeyboardKey } from '#design/type/keyboard-key.tsx'
import { typography } from '#design/type/typography.ts'
import {
  type ScreenSuggestion,
  screenSuggestions,
  type ScreenUndoNotice,
  screenUndoNotice,
} from '../screen-tool/screen-stores.ts'
import { useStore } from '#src/lib/use-store.ts'

const UNDO_KEYS = 'mod+z'

/** What bots suggest and have changed, for the person to keep or to take back. */
export function BotScreenNotices() {
  const suggestions = useStore(screenSuggestions)
  const undoable = useStore(screenUndoNotice)
  const newest = undoable.at(-1)
  const notices = useRef<HTMLDivElement>(null)
  useEffect(() => (notices.current ? registerPersistentElement(notices.current) : undefined), [])
  // In a text field, the keys take back what the person typed.
  useShortcut(newest && UNDO_KEYS, () => void newest?.undo(), { allowInInput: false, layer: notices })
  const bottom = useComposerHeight(suggestions.length + undoable.length > 0)
  return (
    <div
      ref={stayAboveDialogs}
      data-agent-hidden=""
      data-slot="bot-screen-notices"
      aria-live="polite"
      {...stylex.props(styles.notices, styles.above(`${bottom}px`))}
    >
      <div ref={notices} {...stylex.props(styles.rows)}>
        <Presence>
          {suggestions.map(suggestion => (
            <PresenceItem key={suggestion.id} preset="rise" className={row}>
              <Suggestion suggestion={suggestion} />
            </PresenceItem>
          ))}
          {undoable.map(notice => (
            <PresenceItem key={notice.id} preset="rise" className={row}>
              <Undoable notice={notice} />
            </PresenceItem>
          ))}
        </Presence>
      </div>
    </div>
  )
}

/** Also above the dialog in which a bot has changed something, but not above menus and lists: those need their room. */
function stayAboveDialogs(notices: HTMLElement | null) {
  if (!notices) return undefined
  const rise = ({ target, newState }: ToggleEvent) => {
    if (newState !== 'open' || !(target instanceof Element) || target.ariaModal !== 'true') return
    hideFromTopLayer(notices)
    showInTopLayer(notices)
  }
  resetPopoverStyles(document, ['[data-slot="bot-screen-notices"]'])
  showInTopLayer(notices)
  document.addEventListener('toggle', rise, true)
  return () => document.removeEventListener('toggle', rise, true)
}

const changes = (count: number) => `${count} ${count === 1 ? 'change' : 'changes'}`

const Suggestion = ({ suggestion: { bot, note, count, keep, revert } }: { readonly suggestion: ScreenSuggestion }) => (
  <>
    <MwIcon name="idea" />
    <span {...stylex.props(styles.text)}>{`${bot} suggests ${note || changes(count)}`}</span>
    <QuietButton onClick={revert}>Revert</QuietButton>
    <Button size="small" onClick={keep}>
      Keep
    </Button>
  </>
)

function Undoable({ notice: { bot, count, summary, details, dismiss, undo } }: { readonly notice: ScreenUndoNotice }) {
  const { text, ariaKeyshortcuts } = useShortcutHint(UNDO_KEYS)
  const things = `${count} ${count === 1 ? 'thing' : 'things'}`
  return (
    <>
      <span title={details.join('\n')} {...stylex.props(styles.text)}>
        {summary ?? `${bot} changed ${things} on your screen`}
      </span>
      <SmallButton aria-keyshortcuts={ariaKeyshortcuts} onClick={undo}>
        <MwIcon name="undo" size="small" />
        Undo
        <KeyboardKey variant="plain" aria-hidden="true">
          {text}
        </KeyboardKey>
      </SmallButton>
      <IconButton icon="close" iconSize="small" aria-label={`Keep ${bot}'s changes`} onClick={dismiss} />
    </>
  )
}

/** Nothing tells when a screen with another composer comes, or when it grows. */
const MEASURE_MS = 250

/** The height of the composer on the page, which the notices don't cover. */
function useComposerHeight(isNeeded: boolean): number {
  const [height, setHeight] = useState(0)
  useEffect(() => {
    if (!isNeeded) return undefined
    const measure = () => setHeight(document.querySelector<HTMLElement>(COMPOSER)?.offsetHeight ?? 0)
    const first = requestAnimationFrame(measure)
    const timer = setInterval(measure, MEASURE_MS)
    return () => {
      cancelAnimationFrame(first)
      clearInterval(timer)
    }
  }, [isNeeded])
  return height
}

const COMPOSER = '[data-slot="composer-dock"]'

const styles = stylex.create({
  notices: {
    alignItems: 'center',
    display: 'flex',
    flexDirection: 'column',
    gap: spaceTokens.size2,
    insetInline: 0,
    pointerEvents: 'none',
    position: 'fixed',
  },
  above: (height: string) => ({ bottom: `calc(${spaceTokens.size4} + ${height})` }),
  rows: { display: 'contents' },
  row: {
    alignItems: 'center',
    display: 'flex',
    gap: spaceTokens.size2,
    maxWidth: `min(${dimensionTokens.widthDialog}, 100% - ${spaceTokens.size8})`,
    paddingBlock: spaceTokens.size1_5,
    paddingInline: spaceTokens.size3,
    pointerEvents: 'auto',
  },
  text: { minWidth: 0, overflowWrap: 'anywhere' },
})
const { className: row } = stylex.props(surfaceStyles.popup, typography.navigation, styles.row)
