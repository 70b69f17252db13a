import * as stylex from '@stylexjs/stylex'
import { type CSSProperties, type KeyboardEvent, useRef, useState } from 'react'
import { Button } from '#design/button/button.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { Separator } from '#design/layout/separator.tsx'
import { MwTooltipContent } from '#design/overlays/tooltip.tsx'
import { focusStyles } from '#design/styles/focus-styles.ts'
import { keyboardFocusProps } from '#design/styles/keyboard-focus.ts'
import { pickerSearchStyles } from '#design/styles/picker-search-styles.ts'
import {
  colorTokens,
  cornerTokens,
  dimensionTokens,
  motionTokens,
  spaceTokens,
  strokeTokens,
} from '#design/tokens/tokens.stylex.ts'
import { Note } from '#design/type/text.tsx'
import { typography } from '#design/type/typography.ts'
import { ListboxItem, ListboxRoot } from '#kit/collections/listbox/listbox-parts.tsx'
import { isComposing } from '#kit/core/parts/part-handlers.ts'
import { TooltipRoot, TooltipTrigger } from '#kit/overlays/tooltip/tooltip-parts.tsx'
import { InputRoot } from '#kit/text-entry/text-roots.tsx'
import { markColorLabel, markColorText, markSwatch } from './mark-colors.ts'
import { MarkGlyph } from './mark-icon.tsx'
import { iconLabel, type MarkIconKey, searchIcons } from './mark-icons.ts'
import { type MarkColor, markColors, markOf, type PlaceMark } from './place-mark.ts'

type MarkChoicesProps = {
  readonly mark: PlaceMark | undefined
  readonly onChange: (mark: PlaceMark | undefined) => void
  readonly close: () => void
}

/** All icons, the search for them, and the colours. */
export function MarkChoices({ mark: saved, onChange, close }: MarkChoicesProps) {
  /** Each choice goes on from the last one, which may still be on its way. */
  const [mark, setMark] = useState(saved)
  const [query, setQuery] = useState('')
  const icons = searchIcons(query)
  const list = useRef<HTMLDivElement>(null)

  const choose = (icon: MarkIconKey | undefined, color: MarkColor | undefined) => {
    const next = markOf(icon, color)
    setMark(next)
    onChange(next)
  }
  const handleKey = (event: KeyboardEvent) => {
    if (isComposing(event.nativeEvent)) return
    const [first] = icons
    if (event.key === 'ArrowDown') list.current?.querySelector<HTMLElement>('[role=option]')?.focus()
    else if (event.key !== 'Enter') return
    else if (first) choose(first, mark?.color)
    event.preventDefault()
    event.stopPropagation()
  }

  return (
    <>
      <label {...stylex.props(pickerSearchStyles.row)}>
        <MwIcon name="search" />
        <InputRoot
          autoFocus
          value={query}
          onValueChange={setQuery}
          onKeyDown={handleKey}
          {...keyboardFocusProps({})}
          aria-label="Search icons"
          placeholder="Search icons"
          className={searchField}
        />
      </label>
      {icons.length > 0 ? (
        <ListboxRoot
          ref={list}
          aria-label="Icons"
          orientation="horizontal"
          activation="manual"
          value={mark?.icon ?? null}
          onValueChange={key =>
            choose(
              icons.find(icon => icon === key),
              mark?.color,
            )
          }
          {...stylex.props(styles.icons)}
        >
          {icons.map(icon => (
            <IconOption key={icon} icon={icon} color={mark?.icon === icon ? mark.color : undefined} />
          ))}
        </ListboxRoot>
      ) : (
        <Note {...stylex.props(styles.noIcons)}>{`No icons match “${query.trim()}”`}</Note>
      )}
      <Separator />
      <Colors color={mark?.color} choose={color => choose(mark?.icon, color)} />
      <Separator />
      <div {...stylex.props(styles.footer)}>
        <Button
          variant="ghost"
          disabled={!mark?.icon && !mark?.color}
          onClick={() => {
            onChange(undefined)
            close()
          }}
          {...stylex.props(styles.reset)}
        >
          <MwIcon name="ban" />
          Reset icon and color
        </Button>
      </div>
    </>
  )
}

/** Pointing at an icon for this long names it. */
const LABEL_DELAY_MS = 400

function IconOption({ icon, color }: { readonly icon: MarkIconKey; readonly color: MarkColor | undefined }) {
  const label = iconLabel(icon)
  return (
    <TooltipRoot delay={LABEL_DELAY_MS}>
      <TooltipTrigger
        render={<ListboxItem value={icon} label={label} aria-label={label} className={iconOption} />}
        style={{ color: markColorText(color) }}
      >
        <MarkGlyph icon={icon} {...stylex.props(styles.glyph)} />
      </TooltipTrigger>
      <MwTooltipContent>{label}</MwTooltipContent>
    </TooltipRoot>
  )
}

type ColorsProps = {
  readonly color: MarkColor | undefined
  readonly choose: (color: MarkColor | undefined) => void
}

function Colors({ color, choose }: ColorsProps) {
  const chosen = color ? markColors.indexOf(color) + 1 : 0
  return (
    <ListboxRoot
      aria-label="Colors"
      orientation="horizontal"
      activation="manual"
      value={color ?? NO_COLOR}
      onValueChange={name => choose(markColors.find(known => known === name))}
      {...stylex.props(styles.colors)}
    >
      <span {...stylex.props(styles.ring, styles.ringAt(chosen))} />
      <ListboxItem value={NO_COLOR} aria-label="No color" className={swatch}>
        <MwIcon name="ban" />
      </ListboxItem>
      {markColors.map(name => (
        <ListboxItem key={name} value={name} aria-label={markColorLabel(name)} className={swatch}>
          <span {...stylex.props(styles.paint)} style={{ '--mark-swatch': markSwatch(name) } as CSSProperties}>
            {name === color && <MwIcon name="check" size="small" weight="bold" />}
          </span>
        </ListboxItem>
      ))}
    </ListboxRoot>
  )
}

const NO_COLOR = 'none'

const ACTIVE = ':is([data-highlighted], :hover):not([data-selected])'
const SWATCH = '1.25rem'
/** From a swatch to the outer edge of its ring. */
const RING_GAP = '0.1875rem'
const SWATCH_STEP = `calc(${SWATCH} + ${spaceTokens.size1_5})`

const styles = stylex.create({
  icons: {
    display: 'grid',
    gridTemplateColumns: 'repeat(8, minmax(0, 1fr))',
    maxHeight: dimensionTokens.heightCommandListMaximum,
    overflowY: 'auto',
    overscrollBehavior: 'contain',
    padding: spaceTokens.size2,
  },
  icon: {
    alignItems: 'center',
    aspectRatio: 1,
    backgroundColor: {
      default: 'transparent',
      ':is([data-selected])': colorTokens.backgroundNeutralTintHover,
      [ACTIVE]: colorTokens.backgroundNeutralTint,
    },
    borderRadius: cornerTokens.cornerMedium,
    cursor: 'pointer',
    display: 'flex',
    justifyContent: 'center',
  },
  glyph: { height: '1.25rem', width: '1.25rem' },
  noIcons: { padding: spaceTokens.size4, textAlign: 'center' },
  colors: {
    display: 'flex',
    gap: spaceTokens.size1_5,
    paddingBlock: spaceTokens.size3,
    paddingInline: spaceTokens.size3,
    position: 'relative',
  },
  swatch: {
    alignItems: 'center',
    borderRadius: cornerTokens.cornerFull,
    color: colorTokens.textMuted,
    cursor: 'pointer',
    display: 'flex',
    flexShrink: 0,
    height: SWATCH,
    justifyContent: 'center',
    width: SWATCH,
  },
  paint: {
    alignItems: 'center',
    backgroundColor: 'var(--mark-swatch)',
    borderRadius: cornerTokens.cornerFull,
    color: 'light-dark(#fff, #111)',
    display: 'flex',
    forcedColorAdjust: 'none',
    height: '100%',
    justifyContent: 'center',
    width: '100%',
  },
  /** Slides from colour to colour. */
  ring: {
    borderColor: colorTokens.textDefault,
    borderRadius: cornerTokens.cornerFull,
    borderStyle: 'solid',
    borderWidth: strokeTokens.widthOutline,
    boxSizing: 'border-box',
    height: `calc(${SWATCH} + ${RING_GAP} * 2)`,
    pointerEvents: 'none',
    position: 'absolute',
    top: `calc(${spaceTokens.size3} - ${RING_GAP})`,
    transitionDuration: motionTokens.durationStandard,
    transitionProperty: 'inset-inline-start',
    transitionTimingFunction: motionTokens.easingStandard,
    width: `calc(${SWATCH} + ${RING_GAP} * 2)`,
  },
  ringAt: (index: number) => ({
    insetInlineStart: `calc(${spaceTokens.size3} - ${RING_GAP} + ${SWATCH_STEP} * ${index})`,
  }),
  footer: { padding: spaceTokens.size1 },
  reset: { width: '100%' },
})

const { className: searchField } = stylex.props(typography.input, pickerSearchStyles.field)
const { className: iconOption } = stylex.props(focusStyles.ring, styles.icon)
const { className: swatch } = stylex.props(focusStyles.ring, styles.swatch)
