import { type ReactNode, useState } from 'react'
import { noEnvironment } from '../data/environment-form.ts'
import type { EnvironmentSetting } from '../data/environment-setting.ts'
import { EnvironmentSettings } from './environment-settings.tsx'

const done = async () => {}
const secret = {
  id: 's1',
  name: 'Stripe test key',
  hosts: ['api.stripe.com'],
  header: 'Authorization',
  prefix: 'Bearer',
}

type ProjectEnvironmentProps = Partial<EnvironmentSetting> & { readonly disabled?: boolean }

export function ProjectEnvironment({ disabled = false, ...given }: ProjectEnvironmentProps) {
  const [value, setValue] = useState(given.value ?? { ...noEnvironment, network: 'limited' as const })
  const env: EnvironmentSetting = {
    secrets: [secret],
    onSave: async change => setValue(before => ({ ...before, ...change })),
    onAddSecret: done,
    onRemoveSecret: done,
    ...given,
    value,
  }
  return <EnvironmentSettings projectId="p1" env={env} disabled={disabled} />
}

export const examples: Readonly<Record<string, ReactNode>> = {
  limited: <ProjectEnvironment />,
  'for a reader': <ProjectEnvironment disabled value={noEnvironment} />,
  'one of several': (
    <ProjectEnvironment
      access={{ environment: true, secrets: false }}
      picker={{
        current: { id: 'e1', name: 'Staging', canEdit: false },
        options: [{ id: 'e2', name: 'Nightly', owner: 'mara' }],
        onPick: done,
        onCreate: done,
      }}
    />
  ),
  none: <ProjectEnvironment none={{ onAdd: done }} />,
}
