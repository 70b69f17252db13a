import type { ResourceNodeType } from './resource-types.ts'
import { samples } from './setting-samples.ts'
import { wholeNumberIssue } from './whole-number.ts'

/** How people set a type's one main setting. */
export type SettingControl = {
  readonly label: string
  readonly kind: 'number' | 'text' | 'select'
  readonly min?: number
  readonly max?: number
  readonly options?: readonly { readonly label: string; readonly value: string }[]
}

const controls: Readonly<Partial<Record<ResourceNodeType, SettingControl>>> = {
  queue: { label: 'Retry attempts', kind: 'number', min: 0, max: 100 },
  sandbox: { label: 'Stop when idle (seconds)', kind: 'number', min: 30, max: 86_400 },
  turn: { label: 'Connection access lasts (seconds)', kind: 'number', min: 60, max: 86_400 },
  domain: { label: 'Web address', kind: 'text' },
  external: { label: 'Service address', kind: 'text' },
  email: { label: 'Sender email', kind: 'text' },
  auth: {
    label: 'Sign-in method',
    kind: 'select',
    options: ['Email link', 'Email and password', 'Google'].map(value => ({ label: value, value })),
  },
  schedule: {
    label: 'Run task',
    kind: 'select',
    options: [
      { label: 'Every 5 minutes', value: '*/5 * * * *' },
      { label: 'Every 15 minutes', value: '*/15 * * * *' },
      { label: 'Every hour', value: '0 * * * *' },
      { label: 'Daily at midnight UTC', value: '0 0 * * *' },
      { label: 'Weekly on Monday at midnight UTC', value: '0 0 * * MON' },
    ],
  },
}

/** Nothing where the setting is free text. */
export const typeSetting = (type: ResourceNodeType): SettingControl | undefined => controls[type]

/** What is wrong with a setting that has no white space around it. */
export function settingIssue(type: ResourceNodeType, setting: string): string | undefined {
  const control = typeSetting(type)
  if (!control) return undefined
  if (!setting) return `Enter ${control.label.toLowerCase()}.`
  if (control.kind === 'number') return wholeNumberIssue(setting, control)
  if (type === 'domain' && !isHostname(setting)) {
    return `Enter a web address such as ${samples.domain}, without a path or https://.`
  }
  if (type === 'email' && !isSender(setting)) return `Enter a sender email such as ${samples.email}.`
  if (type === 'external') return serviceAddressIssue(setting)
  const isOffered = control.options?.some(({ value }) => value === setting)
  return type === 'auth' && !isOffered ? 'Choose a sign-in method.' : undefined
}

/** A setting as people read it in the list of changes. */
export function settingDisplay(type: ResourceNodeType, value: string): string {
  const options = typeSetting(type)?.options
  if (!options) return value
  const custom = type === 'schedule' ? 'Custom schedule' : 'Custom sign-in'
  return options.find(option => option.value === value)?.label ?? custom
}

export function isHostname(text: string): boolean {
  const parts = text.split('.')
  return text.length <= 253 && parts.length > 1 && parts.every(part => hostnamePart.test(part))
}

const hostnamePart = /^[a-z\d](?:[a-z\d-]{0,61}[a-z\d])?$/i

function isSender(text: string): boolean {
  const [name = '', host = '', ...rest] = text.split('@')
  return rest.length === 0 && /^[^\s<>]+$/.test(name) && isHostname(host)
}

function serviceAddressIssue(text: string): string | undefined {
  if (!URL.canParse(text)) return `Enter a service address such as ${samples.external}.`
  const { protocol, username, password } = new URL(text)
  const isPlain = /^https?:$/.test(protocol) && !username && !password
  return isPlain ? undefined : 'Enter an http:// or https:// service address without a username or password.'
}
