import * as stylex from '@stylexjs/stylex'
import type { ReactNode } from 'react'
import { typography } from '#design/type/typography.ts'
import type { ReplyPartOf } from '#modules/message/bot-reply.ts'
import { legacyVerbLabel, stepWords } from './step-words.ts'
import type { Step } from './step.ts'

/** A tool call of a reply as its list of steps shows it. */
export function toStepRow(part: ReplyPartOf<'step'>): Step {
  const { tool, arg, status, output, did, doing = 'Working' } = part
  const inProgress = status === 'running' || status === 'stopped'
  const hasFailed = status === 'error'
  const key = `${tool} ${arg ?? ''}`
  if (tool === 'app_do' && arg) {
    const label = legacyVerbLabel(arg, inProgress || hasFailed)
    return {
      key,
      tool: `app_do ${arg.split(' ', 1)[0]}`,
      label: hasFailed ? `${label} · failed` : label,
      status,
      output: `app_do ${arg}${output ? `\n${output}` : ''}`,
    }
  }
  const [done, working] = did === undefined ? stepWords(tool) : [did, doing]
  return { key, tool, label: stepLabel(inProgress || hasFailed ? working : done, arg, hasFailed), status, output }
}

const stepLabel = (words: string, argument: string | undefined, hasFailed: boolean): ReactNode => (
  <>
    {words} {argument && <code {...stylex.props(typography.metadata, styles.argument)}>{argument.split('\n', 1)}</code>}
    {hasFailed && ' · failed'}
  </>
)

const styles = stylex.create({
  argument: {
    display: 'inline-block',
    fontFamily: 'var(--mw-semantic-font-family-monospace)',
    maxWidth: '100%',
    overflow: 'hidden',
    textOverflow: 'ellipsis',
    verticalAlign: 'bottom',
    whiteSpace: 'nowrap',
  },
})
