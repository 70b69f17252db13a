import * as stylex from '@stylexjs/stylex'
import { type ComponentProps, useLayoutEffect, useRef } from 'react'
import { joinClassNames } from '#design/styles/class-names.ts'
import { materialTokens } from '#design/tokens/component-tokens.stylex.ts'
import { spaceTokens } from '#design/tokens/tokens.stylex.ts'
import type { Stop } from '#src/lib/listeners.ts'

/** Lies over the foot of a pane, whose list of messages makes room for it by `--composer-h`. */
export function ComposerDock({ className, ...rest }: ComponentProps<'div'>) {
  const ref = useRef<HTMLDivElement>(null)
  useLayoutEffect(() => (ref.current ? tellSizes(ref.current) : undefined), [])
  return <div ref={ref} data-slot="composer-dock" {...rest} className={joinClassNames(dock, className)} />
}

/** Keeps the dock's height and the width of the list's scroll bar on the pane, as custom properties. */
function tellSizes(element: HTMLElement): Stop {
  const pane = element.parentElement
  if (!pane) return () => {}
  let list: HTMLElement | null = null
  const write = () => {
    pane.style.setProperty('--composer-h', `${element.offsetHeight}px`)
    pane.style.setProperty('--scrollbar-w', `${list ? list.offsetWidth - list.clientWidth : 0}px`)
  }
  const sizes = new ResizeObserver(write)
  const findList = () => {
    const found = pane.querySelector<HTMLElement>('[role=log]')
    if (found === list) return
    if (list) sizes.unobserve(list)
    list = found
    if (list) sizes.observe(list)
    write()
  }
  const content = new MutationObserver(findList)
  sizes.observe(element)
  content.observe(pane, { childList: true, subtree: true })
  write()
  findList()
  return () => {
    sizes.disconnect()
    content.disconnect()
    pane.style.removeProperty('--composer-h')
    pane.style.removeProperty('--scrollbar-w')
  }
}

const styles = stylex.create({
  dock: {
    // Messages fade out below it.
    '::before': {
      // Where only the system's colours count there are no gradients, and they would go on behind the field.
      backgroundColor: { default: null, '@media (forced-colors: active)': 'Canvas' },
      backgroundImage: `linear-gradient(to bottom, transparent, ${materialTokens.surfaceContent} ${spaceTokens.size6})`,
      content: '""',
      inset: 0,
      pointerEvents: 'none',
      position: 'absolute',
      zIndex: -1,
    },
    display: 'flex',
    flexDirection: 'column',
    insetBlockEnd: 0,
    insetInlineEnd: 'var(--scrollbar-w, 0px)',
    insetInlineStart: 0,
    paddingBlockEnd: spaceTokens.size3,
    paddingInline: spaceTokens.size4,
    position: 'absolute',
    zIndex: 2,
  },
})
const { className: dock } = stylex.props(styles.dock)
