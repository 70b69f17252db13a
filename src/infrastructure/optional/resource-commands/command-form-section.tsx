import { type ReactNode, useEffect, useMemo, useRef } from 'react'
import * as stylex from '@stylexjs/stylex'
import { FailureCallout } from '#design/notices/failure-callout.tsx'
import { spaceTokens } from '#design/tokens/tokens.stylex.ts'
import { MwHeading } from '#design/type/heading.tsx'
import { Meta, Note } from '#design/type/text.tsx'
import { AgentSurface } from '#src/agent/surfaces/agent-surface.tsx'
import { DataBlock } from '../../views/resource-state/data-block.tsx'
import type { CommandRunResult } from '../../views/runtime/resource-commands.ts'
import { SchemaRefusal } from '../command-form/command-schema.ts'
import { commandSurfaceMessages } from '../command-form/command-surface.ts'
import { compileCommandForm } from '../command-form/compile-command-form.ts'
import { CommandFailureNotice } from './command-notices.tsx'
import { CommandReview } from './command-review.tsx'
import { isReviewedFirst, type OpenCommand, useCommandRun } from './use-command-run.ts'

type SectionProps = OpenCommand & {
  /** Of the resource. */
  readonly name: string
  readonly connectionAction: ReactNode
}

/** Takes the input of one command, and runs it. */
export function CommandFormSection({ name, connectionAction, ...open }: SectionProps) {
  const { command, gateway } = open
  const { title, description, inputSchema } = command
  const isReviewed = isReviewedFirst(command, gateway)
  const { form, messages, refusal } = useMemo(() => compile(inputSchema, isReviewed), [inputSchema, isReviewed])
  const { busy, review, result, error, submit, confirm, keepEditing } = useCommandRun(open, form)
  const isAway = busy !== undefined || review !== undefined
  return (
    <section aria-label={`${title} command form`} {...stylex.props(styles.section)}>
      <MwHeading level="h3">{title}</MwHeading>
      {description && <Note>{description}</Note>}
      <FailureCallout>{refusal}</FailureCallout>
      {messages && (
        <Form isAway={isAway}>
          <AgentSurface messages={messages} onAction={submit} />
        </Form>
      )}
      {busy && (
        <Note role="status">{busy === 'preparing' ? 'Preparing change review…' : 'Running resource command…'}</Note>
      )}
      {review && (
        <CommandReview
          title={`Review ${title} for ${name}`}
          preview={review.preview}
          busy={busy !== undefined}
          onConfirm={confirm}
          onKeepEditing={keepEditing}
        />
      )}
      {error && <CommandFailureNotice failure={error} connectionAction={connectionAction} />}
      {result && <CommandResult {...result} />}
    </section>
  )
}

function compile(inputSchema: unknown, isReviewed: boolean) {
  try {
    const form = compileCommandForm(inputSchema)
    return { form, messages: commandSurfaceMessages(form, isReviewed ? 'Review change' : 'Run read') }
  } catch (error) {
    const reason = error instanceof SchemaRefusal ? error.message : ''
    return {
      refusal: `This command’s schema has unsupported or ambiguous fields. ${reason || 'Use a specialized configuration tool for this operation.'}`,
    }
  }
}

/** Can't be used while what was sent is under way. What has lost the focus by that gets it back. */
function Form({ isAway, children }: { readonly isAway: boolean; readonly children: ReactNode }) {
  const element = useRef<HTMLDivElement>(null)
  const wasAway = useRef(false)
  useEffect(() => {
    if (wasAway.current && !isAway && document.activeElement === document.body) {
      element.current?.focus({ preventScroll: true })
    }
    wasAway.current = isAway
  }, [isAway])
  return (
    <div ref={element} tabIndex={-1} inert={isAway} {...stylex.props(styles.form, isAway && styles.away)}>
      {children}
    </div>
  )
}

const CommandResult = ({ checkedAt, data }: CommandRunResult) => (
  <section aria-label="Resource command result" {...stylex.props(styles.section)}>
    <MwHeading level="h3">Command result</MwHeading>
    <Meta as="p">
      {`Returned at ${new Date(checkedAt).toISOString()}. A successful response does not confirm the intended resource state.`}
    </Meta>
    <DataBlock data={data} />
  </section>
)

const styles = stylex.create({
  section: { display: 'grid', gap: spaceTokens.size3, gridTemplateColumns: 'minmax(0, 1fr)', minWidth: 0 },
  form: { maxWidth: '36rem', outlineStyle: 'none' },
  away: { opacity: 0.6 },
})
