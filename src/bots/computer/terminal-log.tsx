import * as stylex from '@stylexjs/stylex'
import { useState } from 'react'
import { Spinner } from '#design/indicators/spinner.tsx'
import { EmptyState } from '#design/states/empty-state.tsx'
import { LoadingLine } from '#design/states/loading-line.tsx'
import { colorTokens, spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { typography } from '#design/type/typography.ts'
import { createStickToBottom } from '#kit/scrolling/stick-to-bottom.ts'
import { ThinkingIndicator } from '#src/conversation/bot-steps/working-indicators.tsx'
import { lookUp } from '#src/lib/look-up.ts'

export type TerminalStep = {
  readonly id: string
  /** "exec" runs a command. */
  readonly tool: string
  readonly arg?: string
  readonly status: 'running' | 'error' | 'stopped' | (string & {})
  readonly output?: string
}

/** What was done with a tool, in a word. */
const toolVerbs: Readonly<Record<string, string>> = {
  read: 'read',
  write: 'wrote',
  edit: 'edited',
  delete: 'deleted',
  ls: 'listed',
  find: 'searched',
  grep: 'searched',
  preview: 'served',
}

type TerminalLogProps = { readonly steps: readonly TerminalStep[] | undefined; readonly working: boolean }

/** What a bot has run. It stays at its end. */
export function TerminalLog({ steps, working }: TerminalLogProps) {
  const [stick] = useState(() => createStickToBottom({ threshold: 4 }))
  if (!steps) return <LoadingLine padding={4} />
  if (steps.length === 0 && !working) {
    return (
      <EmptyState
        icon="terminal"
        title="Nothing run yet"
        description="Commands it runs and their output show up here as it works."
      />
    )
  }
  return (
    <div
      ref={element => (element ? stick.connect(element) : undefined)}
      role="log"
      aria-label="Terminal"
      {...stylex.props(typography.code, styles.log)}
    >
      {steps.map(step => (
        <Step key={step.id} {...step} />
      ))}
      {working && steps.at(-1)?.status !== 'running' && <ThinkingIndicator />}
    </div>
  )
}

function Step({ tool, arg, status, output }: TerminalStep) {
  const isCommand = tool === 'exec'
  const verb = lookUp(toolVerbs, tool) ?? tool
  return (
    <div>
      <p {...stylex.props(styles.line, !isCommand && styles.muted)}>
        <span aria-hidden="true">{isCommand ? '$' : '›'}</span>
        <span {...stylex.props(styles.text)}>{isCommand ? arg : `${verb} ${arg ?? ''}`}</span>
        {status === 'running' && <Spinner size="small" />}
      </p>
      {output && <pre {...stylex.props(styles.output, status === 'error' && styles.failed)}>{output}</pre>}
      {status === 'stopped' && <p {...stylex.props(styles.line, styles.muted)}>Stopped before it finished</p>}
    </div>
  )
}

const styles = stylex.create({
  log: {
    display: 'flex',
    flexDirection: 'column',
    flexGrow: 1,
    gap: spaceTokens.size2,
    minHeight: 0,
    overflowY: 'auto',
    padding: spaceTokens.size4,
  },
  line: { display: 'flex', gap: spaceTokens.size2, margin: 0 },
  text: { minWidth: 0, overflowWrap: 'anywhere' },
  muted: { color: colorTokens.textMuted },
  output: {
    color: colorTokens.textMuted,
    font: 'inherit',
    margin: 0,
    overflowWrap: 'anywhere',
    whiteSpace: 'pre-wrap',
  },
  failed: { color: colorTokens.textDestructive },
})
