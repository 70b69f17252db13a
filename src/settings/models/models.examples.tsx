import { useState } from 'react'
import type { ShownModel } from '#src/models/shown-model.ts'
import { ModelCatalogSetting } from './model-catalog-setting.tsx'
import { modelConnections } from './model-groups.ts'
import { ProjectDefaultsSetting } from './project-defaults-setting.tsx'

const model = (id: string, name: string, gateway: ShownModel['gateway']): ShownModel => ({
  id,
  name,
  provider: id.split('/')[0] ?? '',
  gateway,
})
export const models = [
  model('anthropic/claude-haiku-5.5', 'Claude Haiku 5.5', 'cloudflare'),
  model('anthropic/claude-haiku-5-5', 'claude haiku 5.5', 'vercel'),
  model('anthropic/claude-sonnet-5.5', 'Claude Sonnet 5.5', 'vercel'),
  model('deepseek/v10', 'DeepSeek V10', 'cloudflare'),
  model('deepseek/v9', 'DeepSeek V9', 'cloudflare'),
  model('deepseek/v9-fast', 'DeepSeek V9', 'cloudflare'),
]

export function Catalog({ onHiddenChange }: { readonly onHiddenChange?: (hidden: readonly string[]) => void }) {
  const [hidden, setHidden] = useState<readonly string[]>(['deepseek/v9'])
  const change = (next: readonly string[]) => {
    setHidden(next)
    onHiddenChange?.(next)
  }
  return (
    <ModelCatalogSetting
      models={models}
      connections={modelConnections(models)}
      hidden={hidden}
      onHiddenChange={change}
    />
  )
}

export const examples = {
  'available models': () => <Catalog />,
  'defaults of projects': <ProjectDefaultsSetting models={models} />,
}
