import * as stylex from '@stylexjs/stylex'
import type { ReactNode } from 'react'
import { MwIcon } from '../icons/icon.tsx'
import { GenerativeLoader } from '../indicators/generative-loader.tsx'
import { visuallyHidden } from '../type/text-styles.ts'
import { typography } from '../type/typography.ts'
import { work } from './work-line-styles.ts'
import { hasContent, OpeningWorkLine, PlainWorkLine, type WorkLineProps } from './work-line.tsx'

type ToolLineProps = WorkLineProps & {
  readonly name: ReactNode
  readonly detail?: ReactNode
  readonly status?: 'running' | 'failed' | 'done'
}

/** What a tool did, or does. */
export function MwMessageToolLine({ name, detail, status = 'done', children, ...rest }: ToolLineProps) {
  const isRunning = status === 'running'
  const label = (
    <>
      <code className={toolName}>{name}</code>
      {detail && <> {detail}</>}
      <span className={hidden}>{isRunning ? ', running' : status === 'failed' ? ', failed' : ', done'}</span>
    </>
  )
  const icon = isRunning ? <GenerativeLoader /> : <ResultIcon hasFailed={status === 'failed'} />
  const line = { ...rest, icon, label, isActive: isRunning, wraps: true }
  if (!hasContent(children)) return <PlainWorkLine {...line} />
  return (
    <OpeningWorkLine {...line} chevronBeside>
      <div className={output}>{children}</div>
    </OpeningWorkLine>
  )
}

type StepLineProps = WorkLineProps & { readonly label: ReactNode; readonly status?: 'done' | 'failed' }

/** A step of the work, with the lines that belong to it. */
export const MwMessageStepLine = ({ label, status = 'done', children, ...rest }: StepLineProps) => (
  <OpeningWorkLine
    {...rest}
    icon={<ResultIcon hasFailed={status === 'failed'} />}
    label={
      <>
        {label}
        <span className={hidden}>{status === 'failed' ? ', with a failure' : ', done'}</span>
      </>
    }
    wraps
    chevronBeside
  >
    <div {...stylex.props(work.nested)}>{children}</div>
  </OpeningWorkLine>
)

type IdeaNoteProps = WorkLineProps & { readonly label: ReactNode; readonly active?: boolean }

/** A thought in passing. */
export function MwMessageIdeaNote({ label, active = false, children, ...rest }: IdeaNoteProps) {
  const icon = active ? <GenerativeLoader /> : <MwIcon name="idea" />
  const line = { ...rest, icon, label, isActive: active }
  if (!hasContent(children)) return <PlainWorkLine {...line} role={active ? 'status' : undefined} />
  return (
    <OpeningWorkLine {...line}>
      <div className={thoughts}>{children}</div>
    </OpeningWorkLine>
  )
}

const ResultIcon = ({ hasFailed }: { readonly hasFailed: boolean }) => (
  <MwIcon name={hasFailed ? 'alert' : 'check'} {...stylex.props(hasFailed ? work.failed : work.done)} />
)

const { className: toolName } = stylex.props(typography.code, work.name)
const { className: hidden } = stylex.props(visuallyHidden)
const { className: output } = stylex.props(typography.code, work.content)
const { className: thoughts } = stylex.props(typography.metadata, work.content)
