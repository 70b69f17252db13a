import * as stylex from '@stylexjs/stylex'
import { EmojiPicker as PickerParts } from 'frimousse'
import { type ComponentProps, type KeyboardEvent, useRef, useState } from 'react'
import { MwIcon } from '#design/icons/icon.tsx'
import { Separator } from '#design/layout/separator.tsx'
import { focusStyles } from '#design/styles/focus-styles.ts'
import { keyboardFocusProps } from '#design/styles/keyboard-focus.ts'
import { pickerSearchStyles } from '#design/styles/picker-search-styles.ts'
import { dimensionTokens, spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { typography } from '#design/type/typography.ts'
import { InputRoot } from '#kit/text-entry/text-roots.tsx'
import { CustomEmoji } from './custom-emoji.tsx'
import { useCustomEmoji } from './custom-emoji-context.ts'
import { emojiDataPath, withoutSelector } from './emoji-data.ts'
import { EmojiGridGroup, EmojiImageButton } from './emoji-grid-group.tsx'
import { EmojiHits } from './emoji-hits.tsx'
import { emojiStyles } from './emoji-styles.ts'
import { findCustomEmoji, isShortcode, shortcodeOf } from './find-custom-emoji.ts'
import { readRecentEmoji } from './recent-emoji.ts'
import { setSkinTone, skinTones, useSkinTone } from './skin-tone.ts'
import { useComboboxMenu } from './use-combobox-menu.ts'

const COLUMNS = 9
const RECENT = 8

export type PickEmoji = (emoji: string, keepOpen: boolean) => void

type EmojiChoicesProps = {
  /** Offers those that were picked last. */
  readonly quick: boolean
  readonly pick: PickEmoji
}

/** All emoji, and the search for them. */
export function EmojiChoices({ quick, pick }: EmojiChoicesProps) {
  const [query, setQuery] = useState('')
  const tone = useSkinTone()
  const wanted = query.trim()
  const combobox = useComboboxMenu(wanted !== '', query)
  /** Of the key or the press that picks; the list tells only which emoji it was. */
  const isShiftHeld = useRef(false)
  const noteShift = ({ shiftKey }: { readonly shiftKey: boolean }) => {
    isShiftHeld.current = shiftKey
  }
  const pickHere = (emoji: string) => pick(emoji, isShiftHeld.current)

  const handleKey = (event: KeyboardEvent) => {
    if (!wanted) return // the grid takes the arrow keys
    const isHandled = event.key !== 'Tab' && !event.nativeEvent.isComposing && combobox.key(event.key)
    if (isHandled) event.preventDefault()
    if (isHandled || event.key.startsWith('Arrow')) event.stopPropagation()
  }

  return (
    <>
      {quick && <RecentRow pick={pick} />}
      <PickerParts.Root
        columns={COLUMNS}
        skinTone={tone}
        emojibaseUrl={emojiDataPath}
        onKeyDownCapture={noteShift}
        onClickCapture={noteShift}
        onEmojiSelect={({ emoji }) => pickHere(withoutSelector(emoji))}
        {...stylex.props(emojiStyles.picker)}
      >
        <div {...stylex.props(pickerSearchStyles.row)}>
          <MwIcon name="search" />
          <InputRoot
            autoFocus
            value={query}
            onValueChange={setQuery}
            onKeyDown={handleKey}
            {...keyboardFocusProps({})}
            {...combobox.field}
            frimousse-search=""
            aria-label="Search emoji"
            placeholder="Find the perfect emoji"
            autoComplete="off"
            className={searchField}
          />
          <PickerParts.SkinToneSelector
            onClick={event => {
              event.preventDefault() // the tone is kept here, for all windows
              setSkinTone(skinTones[(skinTones.indexOf(tone) + 1) % skinTones.length] ?? 'none')
            }}
            {...stylex.props(focusStyles.ring, emojiStyles.cell)}
          />
        </div>
        {wanted ? <EmojiHits query={wanted} menu={combobox.menu} onPick={pickHere} /> : <AllEmoji pick={pick} />}
      </PickerParts.Root>
    </>
  )
}

function RecentRow({ pick }: { readonly pick: PickEmoji }) {
  const entries = useCustomEmoji()
  const isKnown = (emoji: string) => !isShortcode(emoji) || findCustomEmoji(emoji, entries) !== undefined
  // They stay where they are while somebody picks several.
  const [recent] = useState(() => readRecentEmoji(RECENT, isKnown))
  return (
    <>
      <div role="group" aria-label="Recent emoji" {...stylex.props(styles.recent)}>
        {recent.map(emoji => (
          <EmojiImageButton
            key={emoji}
            aria-label={`React with ${emoji}`}
            onClick={event => pick(emoji, isWithShift(event))}
          >
            <CustomEmoji emoji={emoji} {...stylex.props(emojiStyles.image)} />
          </EmojiImageButton>
        ))}
      </div>
      <Separator />
    </>
  )
}

function AllEmoji({ pick }: { readonly pick: PickEmoji }) {
  const entries = useCustomEmoji()
  return (
    <>
      <PickerParts.Viewport {...stylex.props(styles.viewport)}>
        {entries.length > 0 && (
          <EmojiGridGroup label="Server emoji" columns={COLUMNS}>
            {entries.map(entry => (
              <EmojiImageButton
                key={entry.id}
                src={entry.url}
                aria-label={shortcodeOf(entry)}
                title={shortcodeOf(entry)}
                onClick={event => pick(shortcodeOf(entry), isWithShift(event))}
              />
            ))}
          </EmojiGridGroup>
        )}
        <PickerParts.Loading {...stylex.props(styles.notice)}>
          <MwIcon name="spinner" />
        </PickerParts.Loading>
        <PickerParts.Empty {...stylex.props(styles.notice)}>No emoji found</PickerParts.Empty>
        <PickerParts.List components={gridParts} />
      </PickerParts.Viewport>
      <Separator />
      <PickerParts.ActiveEmoji>
        {({ emoji }) => (
          <div className={footer}>
            {emoji && <span {...stylex.props(styles.active)}>{emoji.emoji}</span>}
            {emoji?.label ?? 'Pick an emoji'}
          </div>
        )}
      </PickerParts.ActiveEmoji>
    </>
  )
}

const isWithShift = (event: { readonly shiftKey: boolean }) => event.shiftKey

const styles = stylex.create({
  recent: { display: 'flex', padding: spaceTokens.size1 },
  viewport: { flexBasis: 0, flexGrow: 1, outline: 'none' },
  row: { paddingInline: spaceTokens.size1, scrollMarginBlock: spaceTokens.size1 },
  notice: { alignItems: 'center', display: 'flex', inset: 0, justifyContent: 'center', position: 'absolute' },
  footer: {
    alignItems: 'center',
    display: 'flex',
    gap: spaceTokens.size2,
    height: dimensionTokens.heightLarge,
    paddingInline: spaceTokens.size3,
  },
  active: { fontSize: '1.5rem', lineHeight: 1 },
})

const { className: searchField } = stylex.props(typography.input, pickerSearchStyles.field)
const { className: footer } = stylex.props(typography.metadata, styles.footer)
const { className: heading } = stylex.props(typography.compactLabel, emojiStyles.heading)

const gridParts: ComponentProps<typeof PickerParts.List>['components'] = {
  CategoryHeader: ({ category, ...rest }) => (
    <div {...rest} className={heading}>
      {category.label}
    </div>
  ),
  // The picker counts from 0, which isn't allowed, and finds its rows again by these numbers.
  Row: ({ children, style, 'aria-rowindex': row, ...rest }) => (
    <div {...rest} aria-rowindex={row || undefined} {...stylex.props(styles.row)} style={style}>
      {children}
    </div>
  ),
  Emoji: ({ emoji, style, 'aria-colindex': column = 0, ...rest }) => (
    <button type="button" {...rest} aria-colindex={column + 1} {...stylex.props(emojiStyles.cell)} style={style}>
      {emoji.emoji}
    </button>
  ),
}
