import { MwStack } from '#design/layout/stacks.tsx'
import { ProjectModelSettings } from './project-model-settings.tsx'

const wait = () => new Promise<void>(resolve => setTimeout(resolve, 800))
const model = (id: string, name: string) => ({ id, name, provider: id.split('/')[0] ?? '' })
const options = [
  model('anthropic/claude-sonnet-5.5', 'Claude Sonnet 5.5'),
  model('anthropic/claude-haiku-5.5', 'Claude Haiku 5.5'),
  model('openai/gpt-5.4-mini', 'GPT 5.4 Mini'),
]

export const examples = {
  'of a project': (
    <MwStack gap={6}>
      <ProjectModelSettings
        models={{
          options,
          coordinator: null,
          threads: 'zeta/retired-model',
          effort: { coordinator: null, threads: 'high' },
          onSave: wait,
          onSaveEffort: wait,
        }}
      />
      <ProjectModelSettings
        models={{ options, coordinator: 'openai/gpt-5.4-mini', threads: null, onSave: wait }}
        note="New projects begin with these."
        disabled
      />
    </MwStack>
  ),
}
