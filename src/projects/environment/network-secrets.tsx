import { type SubmitEvent, useState } from 'react'
import { Button, QuietButton, SmallButton } from '#design/button/button.tsx'
import { IconButton } from '#design/button/icon-button.tsx'
import { Field, MwFieldLabel } from '#design/fields/field.tsx'
import { Input } from '#design/fields/input.tsx'
import { MwItemGroup } from '#design/items/item-list.tsx'
import { Item, ItemIcon, MwItemActions, MwItemContent, MwItemDescription, MwItemTitle } from '#design/items/item.tsx'
import { MwGrid, MwRow, MwStack } from '#design/layout/stacks.tsx'
import { FailureCallout } from '#design/notices/failure-callout.tsx'
import { MwHeading } from '#design/type/heading.tsx'
import { Meta, MutedText } from '#design/type/text.tsx'
import { saveFailureText } from '#src/backend/failure-message.ts'
import { useBusy } from '#src/forms/use-busy.ts'
import type { EnvironmentSetting, HostSecret, NewHostSecret } from '../data/environment-setting.ts'
import { normalizeHostPattern } from './environment-rules.ts'

type NetworkSecretsProps = Pick<EnvironmentSetting, 'secrets' | 'onAddSecret' | 'onRemoveSecret'> & {
  readonly disabled: boolean
  /** Why somebody can't change them who can change the rest. */
  readonly note?: string
}

/** Keys that bots use without seeing them. */
export function NetworkSecrets({ secrets, onAddSecret, onRemoveSecret, disabled, note }: NetworkSecretsProps) {
  const [isAdding, setAdding] = useState(false)
  const [failure, setFailure] = useState<string>()
  const remove = async (id: string) => {
    setFailure(undefined)
    try {
      await onRemoveSecret(id)
    } catch (error) {
      setFailure(saveFailureText(error))
    }
  }
  return (
    <MwStack as="section" gap={3} aria-label="Network secrets">
      <MwStack gap={1}>
        <MwHeading level="h3">Network secrets</MwHeading>
        <Meta>
          Added to requests for their hosts from outside the sandbox, so bots use a key without seeing it. A value can’t
          be read back: to change one, remove it and add it again.
        </Meta>
      </MwStack>
      {note && <MutedText>{note}</MutedText>}
      {secrets.length > 0 && (
        <MwItemGroup variant="bordered" aria-label="Network secrets">
          {secrets.map(secret => (
            <Item key={secret.id}>
              <ItemIcon name="key" />
              <MwItemContent>
                <MwItemTitle>{secret.name}</MwItemTitle>
                <MwItemDescription wrap>{detailOf(secret)}</MwItemDescription>
              </MwItemContent>
              {!disabled && (
                <MwItemActions>
                  <IconButton
                    icon="close"
                    iconSize="small"
                    tone="muted"
                    aria-label={`Remove ${secret.name}`}
                    data-agent-confirm={`Removes ${secret.name} from Network secrets`}
                    onClick={() => void remove(secret.id)}
                  />
                </MwItemActions>
              )}
            </Item>
          ))}
        </MwItemGroup>
      )}
      <FailureCallout>{failure}</FailureCallout>
      {!disabled &&
        (isAdding ? (
          <AddSecretForm onAdd={onAddSecret} onClose={() => setAdding(false)} />
        ) : (
          <MwRow>
            <SmallButton onClick={() => setAdding(true)}>Add secret</SmallButton>
          </MwRow>
        ))}
    </MwStack>
  )
}

const detailOf = ({ hosts, header, prefix }: HostSecret) =>
  `${hosts.join(', ')} · ${header}${prefix && `: ${prefix} …`}`

const DEFAULT_HEADER = 'Authorization'
export const emptyNetworkSecret = { name: '', hosts: '', header: DEFAULT_HEADER, prefix: 'Bearer', value: '' }
const fields = {
  name: { label: 'Name', maxLength: 60, placeholder: 'Stripe test key' },
  hosts: { label: 'Allowed websites', maxLength: 600, placeholder: 'api.example.com' },
  header: { label: 'Header name', maxLength: 60, placeholder: undefined },
  prefix: { label: 'Prefix', maxLength: 30, placeholder: undefined },
  value: { label: 'Value', maxLength: 4000, placeholder: undefined },
} as const

type AddSecretFormProps = {
  readonly onAdd: (secret: NewHostSecret) => Promise<void>
  readonly onClose: () => void
}

function AddSecretForm({ onAdd, onClose }: AddSecretFormProps) {
  const [draft, setDraft] = useState(emptyNetworkSecret)
  const [failure, setFailure] = useState<string>()
  const [isBusy, add] = useBusy(async () => {
    const secret = secretOf(draft)
    if (typeof secret === 'string') return setFailure(secret)
    setFailure(undefined)
    try {
      await onAdd(secret)
      onClose()
    } catch (error) {
      setFailure(saveFailureText(error))
    }
  })
  const submit = (event: SubmitEvent) => {
    event.preventDefault()
    void add()
  }
  const field = (name: keyof typeof fields) => {
    const { label, ...rest } = fields[name]
    const isSecret = name === 'value'
    return (
      <Field data-agent-secret={isSecret ? '' : undefined}>
        <MwFieldLabel>{label}</MwFieldLabel>
        <Input
          {...rest}
          id={`secret-${name}`}
          type={isSecret ? 'password' : 'text'}
          autoComplete="off"
          autoFocus={name === 'name'}
          value={draft[name]}
          onValueChange={text => setDraft(before => ({ ...before, [name]: text }))}
        />
      </Field>
    )
  }
  return (
    <MwStack as="form" gap={3} aria-label="Add secret" onSubmit={submit}>
      {field('name')}
      {field('hosts')}
      <MwGrid gap={3}>
        {field('header')}
        {field('prefix')}
      </MwGrid>
      {field('value')}
      <FailureCallout>{failure}</FailureCallout>
      <MwRow gap={2} justify="end">
        <QuietButton onClick={onClose}>Cancel</QuietButton>
        <Button type="submit" size="small" disabled={isBusy} data-agent-confirm="Lets threads use this secret">
          {isBusy ? 'Adding…' : 'Add'}
        </Button>
      </MwRow>
    </MwStack>
  )
}

/** What was typed, or what is wrong with it. */
function secretOf(draft: typeof emptyNetworkSecret): NewHostSecret | string {
  const name = draft.name.trim()
  const value = draft.value.trim()
  const typed = draft.hosts.split(/[\s,]+/).filter(Boolean)
  if (!name || !value || typed.length === 0) return 'Give it a name, a host and its value.'
  const refused = typed.find(host => normalizeHostPattern(host) === undefined)
  if (refused !== undefined) return `${refused} isn’t a host, like api.example.com.`
  return {
    name,
    hosts: typed.flatMap(host => normalizeHostPattern(host) ?? []),
    header: draft.header.trim() || DEFAULT_HEADER,
    prefix: draft.prefix.trim(),
    value,
  }
}
