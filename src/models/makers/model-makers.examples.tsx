import { MwRow } from '#design/layout/stacks.tsx'
import { Text } from '#design/type/text.tsx'
import { modelMakers } from './model-makers.ts'
import { ProviderMark } from './provider-mark.tsx'

const makers = [...Object.keys(modelMakers), 'zeta']
const variants = ['logo', 'mark', 'tile'] as const

export const examples = Object.fromEntries(
  variants.map(variant => [
    variant,
    <MwRow key={variant}>
      {makers.map(maker => (
        <Text key={maker} variant="title">
          <ProviderMark provider={maker} variant={variant} label={maker} />
        </Text>
      ))}
      <ProviderMark provider="openai" variant={variant} small />
    </MwRow>,
  ]),
)
