import * as stylex from '@stylexjs/stylex'
import { useEffect, useRef, useState } from 'react'
import { MwDiffHunk, MwDiffLine } from '#design/code/diff.tsx'
import { spaceTokens } from '#design/tokens/tokens.stylex.ts'
import type { GuideLine } from '../record/guide-file.ts'

const LINES_AT_ONCE = 100

type DiffLinesProps = {
  readonly lines: readonly GuideLine[]
  /** Drawn at once, wherever they stand. */
  readonly eager: boolean
}

/** The lines of a hunk. Those of a huge change are drawn a little before they scroll into view. */
export const DiffLines = ({ lines, eager }: DiffLinesProps) =>
  Array.from({ length: Math.ceil(lines.length / LINES_AT_ONCE) }, (_, index) => (
    <DiffPiece
      key={index}
      lines={lines.slice(index * LINES_AT_ONCE, (index + 1) * LINES_AT_ONCE)}
      eager={eager && (index === 0 || lines.length <= LINES_AT_ONCE * 10)}
    />
  ))

function DiffPiece({ lines, eager }: DiffLinesProps) {
  const ref = useRef<HTMLDivElement>(null)
  const [isNear, setIsNear] = useState(eager)
  useEffect(() => {
    const element = ref.current
    if (isNear || !element) return undefined
    const observer = new IntersectionObserver(
      entries => entries.some(({ isIntersecting }) => isIntersecting) && setIsNear(true),
      { root: element.closest('[role="region"]'), rootMargin: '200% 0%' },
    )
    observer.observe(element)
    return () => observer.disconnect()
  }, [isNear])

  if (!isNear) return <div ref={ref} {...stylex.props(styles.waiting(lines.length))} />
  return (
    <MwDiffHunk {...stylex.props(styles.piece)}>
      {lines.map(({ kind, number, text }, index) => (
        <MwDiffLine key={index} kind={kind} number={number} {...stylex.props(styles.line)}>
          {text}
        </MwDiffLine>
      ))}
    </MwDiffHunk>
  )
}

const LINE_HEIGHT = `(var(--mw-semantic-font-line-height-metadata) + ${spaceTokens.size0_5})`

const styles = stylex.create({
  waiting: (count: number) => ({ height: `calc(${count} * ${LINE_HEIGHT})` }),
  piece: { display: 'block', paddingBlockEnd: 0 },
  // Columns of their own let all lines line up, and are laid out much faster than shared ones.
  line: { gridTemplateColumns: `calc(5ch - ${spaceTokens.size3}) 1ch minmax(0, 1fr)` },
})
