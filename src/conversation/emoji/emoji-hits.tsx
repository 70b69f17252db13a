import * as stylex from '@stylexjs/stylex'
import { MwCommandEmpty, MwCommandList, MwCommandOption } from '#design/menus/command.tsx'
import { dimensionTokens } from '#design/tokens/tokens.stylex.ts'
import { CommandRoot } from '#kit/collections/command/command-parts.tsx'
import { CustomEmoji } from './custom-emoji.tsx'
import { useCustomEmoji } from './custom-emoji-context.ts'
import { emojiStyles } from './emoji-styles.ts'
import { suggestCustomEmoji } from './find-custom-emoji.ts'
import { emojiShortcode, useEmojiSearch } from './search-emoji.ts'
import type { useComboboxMenu } from './use-combobox-menu.ts'

const MAX_STANDARD = 50

type EmojiHitsProps = {
  readonly query: string
  readonly menu: ReturnType<typeof useComboboxMenu>['menu']
  readonly onPick: (emoji: string) => void
}

/** What a search finds. The keys come from the search field. */
export function EmojiHits({ query, menu, onPick }: EmojiHitsProps) {
  const hits = [...suggestCustomEmoji(useCustomEmoji(), query), ...useEmojiSearch(query, MAX_STANDARD)]
  const highlighted = hits.find(({ emoji }) => emoji === menu.highlight) ?? hits[0]
  return (
    <CommandRoot
      ref={menu.ref}
      aria-label="Emoji"
      loop
      value={highlighted?.emoji ?? null}
      onValueChange={menu.onHighlight}
      {...stylex.props(emojiStyles.below)}
    >
      <MwCommandEmpty>No emoji match that.</MwCommandEmpty>
      <MwCommandList aria-label="Emoji" {...stylex.props(styles.list)}>
        {hits.map(({ emoji, label }) => (
          <MwCommandOption key={emoji} value={emoji} data-value={emoji} onSelect={() => onPick(emoji)}>
            <span {...stylex.props(styles.emoji)}>
              <CustomEmoji emoji={emoji} {...stylex.props(styles.image)} />
            </span>
            {emojiShortcode(label)}
          </MwCommandOption>
        ))}
      </MwCommandList>
    </CommandRoot>
  )
}

const styles = stylex.create({
  list: { flexGrow: 1, maxHeight: 'none' },
  emoji: {
    display: 'inline-flex',
    fontSize: dimensionTokens.heightMark,
    justifyContent: 'center',
    lineHeight: 1,
    width: dimensionTokens.heightExtraSmall,
  },
  image: { height: dimensionTokens.heightMark, objectFit: 'contain', width: dimensionTokens.heightMark },
})
