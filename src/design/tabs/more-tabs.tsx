import * as stylex from '@stylexjs/stylex'
import type { MouseEvent } from 'react'
import { MwIcon } from '../icons/icon.tsx'
import { colorTokens, spaceTokens } from '../tokens/tokens.stylex.ts'
import { stripMarker } from './tabs.stylex.ts'

/** How much of the strip one press moves on. The rest shows where one was. */
const STEP = 0.75

/** Over the ends of a strip that scrolls: they say that there is more, and lead there. Keys and agents reach each tab. */
export const MoreTabs = () => (
  <>
    <More end="start" />
    <More end="end" />
  </>
)

const More = ({ end }: { readonly end: 'start' | 'end' }) => (
  <button type="button" tabIndex={-1} aria-hidden="true" onClick={moveOn} {...stylex.props(styles.more, styles[end])}>
    <MwIcon name="chevron" size="small" />
  </button>
)

function moveOn({ currentTarget: button }: MouseEvent<HTMLElement>) {
  const list = button.parentElement?.querySelector(':scope > [role="tablist"]')
  if (!list) return
  const isAfter = button.getBoundingClientRect().x > list.getBoundingClientRect().x
  list.scrollBy({ left: list.clientWidth * (isAfter ? STEP : -STEP) })
}

const styles = stylex.create({
  more: {
    alignItems: 'center',
    backgroundColor: 'transparent',
    borderWidth: 0,
    bottom: 'anchor(bottom)',
    color: { default: colorTokens.textMuted, ':hover': colorTokens.textDefault },
    justifyContent: 'center',
    padding: 0,
    position: 'absolute',
    // oxlint-disable-next-line @stylexjs/valid-styles -- the rule doesn't know this property yet
    positionAnchor: '--mw-tabs',
    top: 'anchor(top)',
    width: spaceTokens.size6,
  },
  start: {
    display: { default: 'none', [stylex.when.siblingBefore('[data-mw-more~="start"]', stripMarker)]: 'flex' },
    insetInlineStart: 'anchor(start)',
    rotate: { default: '180deg', ':dir(rtl)': '0deg' },
  },
  end: {
    display: { default: 'none', [stylex.when.siblingBefore('[data-mw-more~="end"]', stripMarker)]: 'flex' },
    insetInlineEnd: 'anchor(end)',
    rotate: { default: '0deg', ':dir(rtl)': '180deg' },
  },
})
