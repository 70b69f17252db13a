import * as stylex from '@stylexjs/stylex'
import { focusStyles } from '#design/styles/focus-styles.ts'
import { colorTokens, cornerTokens, dimensionTokens, iconSizeTokens } from '#design/tokens/tokens.stylex.ts'
import { bindParts } from '#kit/core/react/bind-parts.ts'
import { CustomEmoji } from '../emoji/custom-emoji.tsx'
import { useRecentEmoji } from '../emoji/recent-emoji.ts'
import { quickReactions } from './quick-reactions.ts'

const { Root, Emoji } = bindParts(quickReactions, { root: 'div', emoji: 'button' })

const COUNT = 5

type QuickReactionRowProps = {
  readonly onReact: (emoji: string) => void
  /** What is reacted to. */
  readonly label?: string
  /** Of the emoji. */
  readonly tabIndex?: number
  /** Nobody is near who could press one: only agents can react. */
  readonly asleep?: boolean
}

/** The emoji that this person used last, one press away. */
export function QuickReactionRow({ onReact, label, tabIndex, asleep = false }: QuickReactionRowProps) {
  return (
    <Root onReact={onReact} aria-label={label ? `Quick reactions: ${label}` : undefined} {...stylex.props(styles.row)}>
      {!asleep && <RecentEmoji tabIndex={tabIndex} />}
    </Root>
  )
}

const RecentEmoji = ({ tabIndex }: Pick<QuickReactionRowProps, 'tabIndex'>) =>
  useRecentEmoji(COUNT).map(emoji => (
    <Emoji key={emoji} value={emoji} tabIndex={tabIndex} className={button}>
      <CustomEmoji emoji={emoji} {...stylex.props(styles.image)} />
    </Emoji>
  ))

const PREVIEWED = ':is(:hover, [data-preview])'

const styles = stylex.create({
  row: { display: 'flex' },
  button: {
    alignItems: 'center',
    backgroundColor: { default: 'transparent', [PREVIEWED]: colorTokens.backgroundNeutralTint },
    borderRadius: cornerTokens.cornerMedium,
    borderStyle: 'none',
    cursor: 'pointer',
    display: 'inline-flex',
    fontSize: 'var(--mw-semantic-font-size-15)',
    height: dimensionTokens.heightSmall,
    justifyContent: 'center',
    lineHeight: 1,
    margin: 0,
    padding: 0,
    touchAction: 'none',
    width: dimensionTokens.heightSmall,
  },
  image: { height: iconSizeTokens.sizeWidthMedium, width: iconSizeTokens.sizeWidthMedium },
})

const { className: button } = stylex.props(focusStyles.ring, styles.button)
