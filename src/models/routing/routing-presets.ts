import type { NamedModel, RoutingChoice, RoutingPreset } from './routing-choice.ts'

/** A model that a preset picks, and when. */
type Rule = { readonly id: string; readonly use: string; readonly when: string }

const conversationRule: Rule = {
  id: 'xai/grok-4.7',
  use: 'Conversation',
  when: "Use Grok 4.7 for conversation, casual questions, humor, companionship, and creative replies where the bot's personality is the main purpose. For a concrete task such as editing, extracting data, or debugging, follow the task rules below even when the request is phrased casually. Keep the bot's configured tone across models.",
}

const cost: readonly Rule[] = [
  {
    id: 'openai/gpt-5-nano',
    use: 'Simple tasks',
    when: 'Use GPT-5 Nano for small, well-defined tasks: labeling, extracting a few fields, short summaries, basic formatting, and simple factual answers. Prefer it when the task can be completed in a few clear steps.',
  },
  {
    id: 'openai/gpt-6-luna',
    use: 'Harder tasks',
    when: 'Use GPT-6 Luna for code, math, multi-step tool work, long documents, or ambiguous requests that need more reasoning. Keep harder work on this budget model instead of upgrading to a premium model.',
  },
]

const rules: Readonly<Record<RoutingPreset, readonly Rule[]>> = {
  balanced: [
    {
      id: 'openai/gpt-6-luna',
      use: 'Everyday work',
      when: 'Use GPT-6 Luna for everyday work: summaries, rewrites, extraction, straightforward questions, small code changes, and simple tool tasks. Prefer it when the task has a clear solution.',
    },
    {
      id: 'openai/gpt-6.1-sol',
      use: 'Complex tasks',
      when: 'Use GPT-6.1 Sol when the work needs deeper reasoning: debugging across files, architecture tradeoffs, multi-step planning with dependencies, difficult math, or reconciling conflicting documents. A long input alone does not need Sol.',
    },
  ],
  faster: [
    {
      id: 'anthropic/claude-haiku-5.5',
      use: 'Quick text',
      when: 'Use Claude Haiku 5.5 for quick text work: summaries, rewrites, translations, extraction, classification, and short factual answers. Prefer it for non-code tasks.',
    },
    {
      id: 'openai/gpt-4.1-mini',
      use: 'Code & tools',
      when: 'Use GPT-4.1 mini for direct code answers, debugging, calculations, structured output with a strict schema, and tasks that need several tool calls. Favor a quick useful answer among the listed models rather than a heavyweight reasoning model.',
    },
  ],
  cost,
  custom: cost,
}

/** A ready-made routing over the models that there are. */
export function routingPreset(preset: RoutingPreset, models: readonly NamedModel[]): RoutingChoice {
  const kept = [conversationRule, ...rules[preset]].flatMap(rule => {
    const model = models.find(({ id }) => plainId(id) === plainId(rule.id))
    return model ? [{ ...rule, model }] : []
  })
  const fallback = kept.find(({ id }) => id !== conversationRule.id)?.model ?? models[0]
  const fallbackName = fallback?.name ?? 'the selected fallback'
  const named = kept.length > 0 ? kept.map(({ model }) => model) : fallback ? [fallback] : []
  const paragraphs = [
    `Use only these models: ${named.map(({ name }) => name).join(', ')}.`,
    ...kept.map(({ when }) => when),
    `For tasks outside these categories, use ${fallbackName}. Use ${fallbackName} as the fallback. Do not use models outside the list above.`,
  ]
  return {
    preset,
    candidates: models.map(({ id }) => id),
    fallback: fallback?.id ?? '',
    prompt: paragraphs.join('\n\n'),
    uses: Object.fromEntries(kept.map(({ model, use }) => [model.id, use])),
  }
}

/** Catalogues write versions with a point or with a hyphen. */
const plainId = (id: string) => id.replaceAll('.', '-')
