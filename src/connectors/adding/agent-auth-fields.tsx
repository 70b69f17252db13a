import { Field, LabelledField, MwFieldDescription, MwFieldLabel } from '#design/fields/field.tsx'
import { Input } from '#design/fields/input.tsx'
import { MwStack } from '#design/layout/stacks.tsx'
import { MwTabsList, MwTabsTab, Tabs } from '#design/tabs/tabs.tsx'
import { Text } from '#design/type/text.tsx'
import { type AgentDraft, DEFAULT_HEADER } from './check-agent-form.ts'

type AgentAuthFieldsProps = { readonly draft: AgentDraft; readonly onChange: (changes: Partial<AgentDraft>) => void }

/** How the backend signs in to an external agent. */
export function AgentAuthFields({ draft, onChange }: AgentAuthFieldsProps) {
  const { authKind, header, token } = draft
  return (
    <>
      <MwStack gap={1}>
        <Text variant="fieldLabel">Authentication</Text>
        <Tabs
          value={authKind}
          onValueChange={next => onChange({ authKind: next === 'token' || next === 'apiKey' ? next : 'none' })}
        >
          <MwTabsList aria-label="Authentication" fill followHover>
            <MwTabsTab value="none">None</MwTabsTab>
            <MwTabsTab value="token">Bearer token</MwTabsTab>
            <MwTabsTab value="apiKey">API key</MwTabsTab>
          </MwTabsList>
        </Tabs>
      </MwStack>
      {authKind === 'apiKey' && (
        <LabelledField label="Header name">
          <Input
            maxLength={64}
            placeholder={DEFAULT_HEADER}
            autoComplete="off"
            value={header}
            onValueChange={next => onChange({ header: next })}
          />
        </LabelledField>
      )}
      {authKind !== 'none' && (
        <Field data-agent-secret="">
          <MwFieldLabel>{authKind === 'token' ? 'Bearer token' : 'API key'}</MwFieldLabel>
          <Input
            type="password"
            autoComplete="off"
            maxLength={4000}
            placeholder={authKind === 'token' ? 'Paste a bearer token' : 'Paste an API key'}
            value={token}
            onValueChange={next => onChange({ token: next })}
          />
          <MwFieldDescription>
            {authKind === 'token'
              ? 'Stored write-only on the server and sent in the Authorization header. Never shown again.'
              : 'Stored write-only on the server and sent in the header above. Never shown again.'}
          </MwFieldDescription>
        </Field>
      )}
    </>
  )
}
