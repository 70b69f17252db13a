import * as stylex from '@stylexjs/stylex'
import { MwIcon } from '#design/icons/icon.tsx'
import { hairlines } from '#design/styles/hairlines.ts'
import { stretchedStyles } from '#design/styles/stretched-styles.ts'
import {
  colorTokens,
  cornerTokens,
  dimensionTokens,
  iconSizeTokens,
  spaceTokens,
} from '#design/tokens/tokens.stylex.ts'
import { typography } from '#design/type/typography.ts'
import { projectLinkWords } from './project-words.ts'
import type { PullChip } from './work-rows.ts'

/** The pull requests of a thread, below its row. */
export const PullChips = ({ pulls }: { readonly pulls: readonly PullChip[] }) => (
  <ul {...stylex.props(styles.list)}>
    {pulls.map(pull => (
      <li key={pull.id} {...stylex.props(styles.entry)}>
        <Chip {...pull} />
      </li>
    ))}
  </ul>
)

const Chip = ({ label, title, word, status, url }: PullChip) => (
  <span {...stylex.props(typography.metadata, hairlines.around, styles.chip, url !== undefined && styles.pressable)}>
    <MwIcon name="pullRequest" size="small" {...stylex.props(colors[status])} />
    <span {...stylex.props(styles.label)}>
      {url ? (
        <a
          href={url}
          target="_blank"
          rel="noreferrer"
          aria-label={projectLinkWords.openPullRequest(label)}
          {...stylex.props(stretchedStyles.over, styles.link)}
        >
          {label}
        </a>
      ) : (
        label
      )}
    </span>
    {title && <span {...stylex.props(styles.title)}>{title}</span>}
    <span {...stylex.props(styles.word)}>{word}</span>
  </span>
)

const styles = stylex.create({
  list: {
    display: 'flex',
    flexWrap: 'wrap',
    gap: spaceTokens.size1,
    listStyle: 'none',
    margin: 0,
    paddingBlock: `0 ${spaceTokens.size1_5}`,
    // Below the row's text.
    paddingInline: `calc(${spaceTokens.size2} * 2 + ${iconSizeTokens.sizeWidthMedium}) ${spaceTokens.size2}`,
  },
  entry: { display: 'flex', maxWidth: '100%', minWidth: 0 },
  chip: {
    alignItems: 'center',
    borderRadius: cornerTokens.cornerFull,
    boxSizing: 'border-box',
    color: colorTokens.textDefault,
    display: 'inline-flex',
    gap: spaceTokens.size1_5,
    maxWidth: '100%',
    minHeight: dimensionTokens.heightExtraSmall,
    minWidth: 0,
    paddingInline: spaceTokens.size2,
    position: 'relative',
  },
  pressable: { backgroundColor: { default: 'transparent', ':hover': colorTokens.backgroundNeutralTint } },
  link: { '::after': { borderRadius: cornerTokens.cornerFull } },
  label: { flexShrink: 0 },
  title: { minWidth: 0, overflow: 'hidden', textOverflow: 'ellipsis', whiteSpace: 'nowrap' },
  word: { color: colorTokens.textMuted, flexShrink: 0 },
})

const colors = stylex.create({
  open: { color: colorTokens.textSuccess },
  merged: { color: colorTokens.backgroundIdentityViolet },
  closed: { color: colorTokens.textDestructive },
})
