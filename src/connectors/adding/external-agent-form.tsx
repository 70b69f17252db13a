import { type SubmitEvent, useState } from 'react'
import { OutlineButton } from '#design/button/button.tsx'
import { LabelledField, MwFieldDescription } from '#design/fields/field.tsx'
import { Input } from '#design/fields/input.tsx'
import { Spinner } from '#design/indicators/spinner.tsx'
import { MwRow } from '#design/layout/stacks.tsx'
import { MwDialogBody, MwDialogFooter } from '#design/overlays/dialog-parts.tsx'
import type { AgentCard } from '#modules/connector/data.ts'
import { failureMessage } from '#src/backend/failure-message.ts'
import { CancelButton } from '#src/forms/cancel-button.tsx'
import { DialogForm } from '#src/forms/dialog-form.tsx'
import { FormError } from '#src/forms/form-notes.tsx'
import { SubmitButton } from '#src/forms/submit-button.tsx'
import { createLatest } from '#src/lib/latest.ts'
import { useMountEffect } from '#src/lib/use-effects.ts'
import type { ConnectorAdding, ConnectorRowData } from '../connector-source.ts'
import { AgentAuthFields } from './agent-auth-fields.tsx'
import { type AgentDraft, agentLinkProblem, checkAgentForm, DEFAULT_HEADER } from './check-agent-form.ts'
import { DiscoveredAgentCard } from './discovered-agent-card.tsx'
import { focusFirstField } from './focus-first-field.ts'
import { type OnAdded, useConnectorAdding } from './use-connector-adding.ts'

type ExternalAgentFormProps = Omit<ConnectorAdding, 'onSearch'> & {
  readonly taken: readonly ConnectorRowData[]
  readonly onClose: () => void
  readonly onAdded: OnAdded
}

const EMPTY: AgentDraft = { url: '', name: '', authKind: 'none', header: DEFAULT_HEADER, token: '' }

/** Adds an agent that speaks A2A, and lets the person see its card before. */
export function ExternalAgentForm({ taken, onDiscoverAgent, onAdd, onClose, onAdded }: ExternalAgentFormProps) {
  const [draft, setDraft] = useState(EMPTY)
  const [isDiscovering, setDiscovering] = useState(false)
  const [discovered, setDiscovered] = useState<AgentCard>()
  const { pending, error, setError, add } = useConnectorAdding(onAdd, onAdded)
  const isAdding = pending !== ''
  /** Only the card of the link that stands there now counts. */
  const [beginReading] = useState(createLatest)
  useMountEffect(() => () => void beginReading())

  const change = (changes: Partial<AgentDraft>) => {
    setDraft(current => ({ ...current, ...changes }))
    setError('')
  }
  const changeLink = (url: string) => {
    change({ url })
    beginReading()
    setDiscovered(undefined)
    setDiscovering(false)
  }

  async function discover(read: NonNullable<typeof onDiscoverAgent>) {
    const problem = agentLinkProblem(draft.url)
    if (problem) return setError(problem)
    const isLatest = beginReading()
    setDiscovering(true)
    setError('')
    try {
      const card = await read(draft.url.trim())
      if (!isLatest()) return
      setDiscovered(card)
      setDraft(current => (current.name.trim() ? current : { ...current, name: card.name }))
      setError('')
    } catch (failure) {
      if (!isLatest()) return
      setDiscovered(undefined)
      setError(failureMessage(failure, 'Something went wrong. Try again.'))
    }
    setDiscovering(false)
  }

  const submit = (event: SubmitEvent) => {
    event.preventDefault()
    if (isAdding || isDiscovering) return
    const checked = checkAgentForm(draft, taken)
    if (checked.problem !== undefined) return setError(checked.problem)
    const { name, url, auth, token } = checked
    void add({ name, url, protocol: 'a2a' }, { auth, ...(token && { token }) })
  }
  return (
    <DialogForm ref={focusFirstField} aria-label="External A2A agent" noValidate onSubmit={submit}>
      <MwDialogBody>
        <LabelledField label="Agent URL">
          <MwRow gap={2} wrap={false}>
            <Input
              type="url"
              maxLength={500}
              placeholder="https://agent.example.com"
              autoComplete="off"
              disabled={isAdding}
              value={draft.url}
              onValueChange={changeLink}
            />
            {onDiscoverAgent && (
              <OutlineButton
                disabled={isAdding || isDiscovering || !draft.url.trim()}
                onClick={() => void discover(onDiscoverAgent)}
              >
                {isDiscovering && <Spinner size="small" />}
                {isDiscovering ? 'Checking…' : 'Discover'}
              </OutlineButton>
            )}
          </MwRow>
          <MwFieldDescription>
            Fetches the agent card at /.well-known/agent-card.json to preview its skills.
          </MwFieldDescription>
        </LabelledField>
        {discovered && <DiscoveredAgentCard card={discovered} />}
        <LabelledField label="Name">
          <Input
            maxLength={40}
            placeholder="Incident triage"
            autoComplete="off"
            disabled={isAdding}
            value={draft.name}
            onValueChange={name => change({ name })}
          />
        </LabelledField>
        <AgentAuthFields draft={draft} onChange={change} />
        <FormError>{error}</FormError>
      </MwDialogBody>
      <MwDialogFooter>
        <CancelButton busy={isAdding} variant="ghost" onClick={onClose} />
        <SubmitButton
          busy={isAdding}
          disabled={isDiscovering}
          data-agent-confirm="Connects an outside server to everybody here"
        >
          {isAdding ? 'Adding…' : 'Add agent'}
        </SubmitButton>
      </MwDialogFooter>
    </DialogForm>
  )
}
