import * as stylex from '@stylexjs/stylex'
import { useEffect, useRef } from 'react'
import { Spinner } from '#design/indicators/spinner.tsx'
import { spaceTokens } from '#design/tokens/tokens.stylex.ts'

/** It asks while it is still out of sight, so that who scrolls finds the messages there. */
const AHEAD = '200% 0px'

/** Stands where messages are missing, and asks for them when somebody comes near. */
export function LoadMoreSentinel({ onLoad }: { readonly onLoad: () => void }) {
  const element = useRef<HTMLDivElement>(null)
  // With every drawing: what was loaded may not have led the person away from it.
  useEffect(() => {
    const row = element.current
    if (!row) return undefined
    const observer = new IntersectionObserver(entries => entries.at(-1)?.isIntersecting && onLoad(), {
      root: row.closest('[role="log"]'),
      rootMargin: AHEAD,
    })
    observer.observe(row)
    return () => observer.disconnect()
  })
  return (
    <div ref={element} {...stylex.props(styles.row)}>
      <Spinner />
    </div>
  )
}

const styles = stylex.create({
  row: { display: 'flex', justifyContent: 'center', paddingBlock: spaceTokens.size4 },
})
