import * as stylex from '@stylexjs/stylex'
import { useState } from 'react'
import { QuietButton } from '#design/button/button.tsx'
import { MwMessageToolLine } from '#design/steps/work-lines.tsx'
import type { Step } from './step.ts'

/** What a tool writes at the end is about how it ended. */
const SHOWN_LINES = 3

/** What a bot did or does with a tool. It opens to show what came of it. */
export const StepRow = ({ step: { status, label, output } }: { readonly step: Step }) => (
  <MwMessageToolLine
    name={null}
    detail={label}
    status={status === 'running' || status === 'done' ? status : 'failed'}
    defaultOpen={status === 'running' && Boolean(output)}
  >
    {output && <StepOutput output={output} />}
  </MwMessageToolLine>
)

function StepOutput({ output }: { readonly output: string }) {
  const [showsAll, setShowsAll] = useState(false)
  const lines = output.split('\n')
  return (
    <>
      <pre {...stylex.props(styles.output)}>{(showsAll ? lines : lines.slice(-SHOWN_LINES)).join('\n')}</pre>
      {lines.length > SHOWN_LINES && (
        <QuietButton tone="muted" onClick={() => setShowsAll(!showsAll)} className={button}>
          {showsAll ? 'Show less' : `Show all ${lines.length} lines`}
        </QuietButton>
      )}
    </>
  )
}

const styles = stylex.create({
  output: { font: 'inherit', margin: 0, overflowWrap: 'anywhere', whiteSpace: 'pre-wrap' },
  button: { width: '100%' },
})

const { className: button } = stylex.props(styles.button)
