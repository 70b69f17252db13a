import { useRef } from 'react'
import { Button } from '#design/button/button.tsx'
import { MwSelectContent, MwSelectItem, MwSelectTrigger } from '#design/choices/select.tsx'
import { MwSwitchThumb, Switch } from '#design/choices/switch.tsx'
import { MwFieldDescription, MwFieldLabel } from '#design/fields/field.tsx'
import {
  MwSettingRowControl,
  MwSettingRowDescription,
  MwSettingRowLabel,
  SettingRow,
} from '#design/fields/setting-row.tsx'
import { MwStack } from '#design/layout/stacks.tsx'
import { Meta, MutedText } from '#design/type/text.tsx'
import { toastFailure } from '#src/backend/failure-message.ts'
import { AutosaveFieldSelect } from '#src/forms/autosave-field-select.tsx'
import { AutosaveField, AutosaveFieldError } from '#src/forms/autosave-field.tsx'
import { textIn } from '#src/host/drafts/drafts.ts'
import type { EnvironmentForm } from '../data/environment-form.ts'
import type { EnvironmentSetting } from '../data/environment-setting.ts'
import { ActionRow } from '../rows/action-row.tsx'
import { TextSettingEditor } from '../settings/text-setting-editor.tsx'
import { EnvironmentPicker } from './environment-picker.tsx'
import { environmentLockTexts, networkAccessTexts } from './environment-texts.ts'
import { cutEnvLine, normalizeHostPattern, strayEnvLine } from './environment-rules.ts'
import { NetworkSecrets } from './network-secrets.tsx'

const networks = { full: 'Full', limited: 'Limited', none: 'None' } as const

const isNetwork = (text: string): text is keyof typeof networks => Object.hasOwn(networks, text)

type EnvironmentSettingsProps = {
  readonly projectId: string
  readonly env: EnvironmentSetting
  readonly disabled: boolean
}

/** What the sandboxes of a project's threads are made from. */
export function EnvironmentSettings({ projectId, env, disabled: isReader }: EnvironmentSettingsProps) {
  const { value, onSave, none, picker, access } = env
  const isLocked = isReader || access?.environment === false
  const saveNetwork = useJoinedSaves(onSave)
  if (none) {
    return (
      <ActionRow
        title="No environment"
        description="A thread needs one to write and run code."
        action={
          <Button size="small" disabled={isLocked} onClick={() => void toastFailure(none.onAdd())}>
            Add environment
          </Button>
        }
      />
    )
  }
  const { network, packageManagers, domains, variables, setup } = value
  const disabled = isLocked || picker?.current?.canEdit === false
  /** What was typed for one environment is never saved in another. */
  const own = picker?.current?.id ?? projectId
  return (
    <MwStack gap={6}>
      {isLocked && !isReader && <MutedText>{environmentLockTexts.environment}</MutedText>}
      {picker && <EnvironmentPicker key={picker.current?.id} picker={picker} disabled={isLocked} />}
      <AutosaveField<string>
        value={network}
        disabled={disabled}
        onSave={async next => {
          if (isNetwork(next)) await saveNetwork({ network: next })
        }}
      >
        <MwFieldLabel>Network access</MwFieldLabel>
        <AutosaveFieldSelect disabled={disabled}>
          <MwSelectTrigger id="project-network" />
          <MwSelectContent>
            {Object.entries(networks).map(([id, label]) => (
              <MwSelectItem key={id} value={id}>
                {label}
              </MwSelectItem>
            ))}
          </MwSelectContent>
        </AutosaveFieldSelect>
        <MwFieldDescription>{networkAccessTexts[network]}</MwFieldDescription>
        <AutosaveFieldError />
      </AutosaveField>
      {network === 'limited' && (
        <>
          <SettingRow disabled={disabled}>
            <MwSettingRowLabel>Allow package managers</MwSettingRowLabel>
            <MwSettingRowDescription>
              The public registries for Node, Python, Rust, Go and Ruby, and Debian’s packages.
            </MwSettingRowDescription>
            <MwSettingRowControl>
              <Switch
                checked={packageManagers}
                onCheckedChange={async next =>
                  (await toastFailure(saveNetwork({ packageManagers: next }).then(() => true))) ?? false
                }
              >
                <MwSwitchThumb />
              </Switch>
            </MwSettingRowControl>
          </SettingRow>
          <TextSettingEditor
            key={own}
            place={textIn(projectId, `project-domains:${own}`)}
            id="project-domains"
            data-agent-confirm="Changes what threads may reach on the internet"
            label="Allowed domains"
            help="One a line. A domain that begins with *. takes in its subdomains."
            placeholder={'api.example.com\n*.example.org'}
            mono
            rows={3}
            maxLength={6000}
            value={domains.join('\n')}
            tidy={text => domainLines(text).join('\n')}
            disabled={disabled}
            onSave={async text => saveNetwork({ domains: domainsOf(text) })}
          />
        </>
      )}
      <TextSettingEditor
        key={`variables ${own}`}
        place={textIn(projectId, `project-variables:${own}`)}
        id="project-variables"
        data-agent-confirm="Changes what new sandboxes start with"
        label="Environment variables"
        help="One KEY=value a line. Everyone in the project can read these, so keep keys and tokens in network secrets."
        placeholder="KEY=value"
        mono
        rows={4}
        maxLength={16_000}
        value={variables}
        disabled={disabled}
        onSave={async text => {
          const stray = strayEnvLine(text)
          if (stray !== undefined) throw new Error(`${stray} isn’t a variable, like KEY=value.`)
          const cut = cutEnvLine(text)
          if (cut !== undefined)
            throw new Error(`${cut} would end at the #. Put the value in quotes, like KEY="value".`)
          await onSave({ variables: text })
        }}
      />
      <NetworkSecrets
        {...env}
        disabled={access ? isReader || !access.secrets : disabled}
        note={!isReader && access?.secrets === false ? environmentLockTexts.secrets : undefined}
      />
      <TextSettingEditor
        key={`setup ${own}`}
        place={textIn(projectId, `project-setup:${own}`)}
        id="project-setup"
        data-agent-confirm="Changes what runs in each new sandbox"
        label="Setup script"
        help="Bash, run as root each time a sandbox starts, before the bot’s first command. The sandbox is Debian with Node, Python and git."
        placeholder="curl -fsSL https://example.com/install.sh | bash"
        mono
        rows={5}
        maxLength={16_000}
        value={setup}
        disabled={disabled}
        onSave={text => onSave({ setup: text })}
      />
      <Meta>
        A change applies the next time a thread’s sandbox starts. A thread that’s running keeps what it started with.
      </Meta>
    </MwStack>
  )
}

/** For what is saved as one: a change takes along those that are still on their way. */
function useJoinedSaves(onSave: EnvironmentSetting['onSave']): EnvironmentSetting['onSave'] {
  const underWay = useRef<Partial<EnvironmentForm>>({})
  return async change => {
    const joined = { ...underWay.current, ...change }
    underWay.current = joined
    try {
      await onSave(joined)
    } finally {
      if (underWay.current === joined) underWay.current = {}
    }
  }
}

/** As they are saved. What isn't a domain stays as it was typed. */
const domainLines = (text: string): string[] =>
  text
    .split(/[\n,]/)
    .map(piece => piece.trim())
    .filter(Boolean)
    .map(piece => normalizeHostPattern(piece) ?? piece)

function domainsOf(text: string): string[] {
  const domains = domainLines(text)
  const wrong = domains.find(domain => normalizeHostPattern(domain) === undefined)
  if (wrong !== undefined) throw new Error(`${wrong} isn’t a domain, like api.example.com.`)
  return domains
}
