import * as stylex from '@stylexjs/stylex'
import { colorTokens, cornerTokens } from '#design/tokens/tokens.stylex.ts'
import { escapeRegExp } from '#src/lib/escape-reg-exp.ts'
import { queryWords } from './model-groups.ts'

type HighlightedTextProps = { readonly text: string; readonly query: string }

/** Marks each word of the query in a text. */
export function HighlightedText({ text, query }: HighlightedTextProps) {
  const words = queryWords(query)
  if (words.length === 0) return text
  const anyWord = words.map(escapeRegExp).join('|')
  // What the group matched stands at every second place.
  return text.split(new RegExp(`(${anyWord})`, 'i')).map((part, index) =>
    index % 2 === 1 ? (
      // oxlint-disable-next-line react/no-array-index-key -- the parts have nothing else of their own
      <mark key={index} {...stylex.props(styles.mark)}>
        {part}
      </mark>
    ) : (
      part
    ),
  )
}

const styles = stylex.create({
  mark: { backgroundColor: colorTokens.backgroundAccentTint, borderRadius: cornerTokens.cornerSmall, color: 'inherit' },
})
