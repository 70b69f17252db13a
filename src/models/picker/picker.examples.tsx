import { MwStack } from '#design/layout/stacks.tsx'
import { CustomRoutingEditor } from '../routing-editor/custom-routing-editor.tsx'
import { matchModelsToInstructions, previewRouting } from '../routing/routing-aids.ts'
import { routingOptionId, routingOptions } from '../routing/routing-choice.ts'
import { routingPreset } from '../routing/routing-presets.ts'
import type { ShownModel } from '../shown-model.ts'
import { ModelSaveField } from './model-save-field.tsx'

const model = (id: string, name: string): ShownModel => ({
  id,
  name,
  provider: id.split('/')[0] ?? '',
  gateway: 'vercel',
})
const models = [
  model('anthropic/claude-sonnet-5.5', 'Claude Sonnet 5.5'),
  model('anthropic/claude-haiku-5.5', 'Claude Haiku 5.5'),
  model('openai/gpt-6-luna', 'GPT-6 Luna'),
  model('openai/gpt-6.1-sol', 'GPT-6.1 Sol'),
  model('xai/grok-4.7', 'Grok 4.7'),
]
const wait = () => new Promise<void>(resolve => setTimeout(resolve, 800))
const routing = {
  options: routingOptions.map(({ preset, label, description }) => ({
    value: routingOptionId(preset),
    name: label,
    description,
    editable: preset === 'custom',
    policy: routingPreset(preset, models),
  })),
  onEdit: () => {},
}

export const examples = {
  'what a bot runs on': (
    <MwStack gap={6}>
      {['openai/gpt-6-luna', 'router/balanced', 'custom-router', null, 'zeta/gone'].map(value => (
        <ModelSaveField key={value} models={models} value={value} routing={routing} onSave={wait} />
      ))}
    </MwStack>
  ),
}

export const coveringExamples = {
  'a routing of one’s own': (
    <CustomRoutingEditor
      name="Quip"
      models={models}
      policy={routingPreset('balanced', models)}
      activate
      onSave={wait}
      onGenerate={async (choice, text) => ({ policy: await matchModelsToInstructions(choice, text, models) })}
      onPreview={(choice, text) => previewRouting(choice, text, models)}
      onClose={() => {}}
    />
  ),
}
