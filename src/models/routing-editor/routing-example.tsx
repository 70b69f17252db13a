import { useState } from 'react'
import { OutlineButton } from '#design/button/button.tsx'
import { Input } from '#design/fields/input.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { MutedText, Text } from '#design/type/text.tsx'
import type { ShownModel } from '../shown-model.ts'
import type { RoutingDraft } from './use-routing-draft.ts'

type RoutingExampleProps = { readonly draft: RoutingDraft; readonly models: readonly ShownModel[] }

/** Shows which model a request would get. */
export function RoutingExample({ draft, models }: RoutingExampleProps) {
  const [example, setExample] = useState('')
  const { preview, problems, isBusy } = draft
  return (
    <MwStack as="section" gap={2} aria-label="Try an example">
      <MwRow as="h3" gap={1}>
        <MwIcon name="flask" size="small" />
        <Text variant="formLabel">Try your routing</Text>
      </MwRow>
      <MwRow gap={2} wrap={false}>
        <Input
          aria-label="Example request"
          placeholder="e.g. Help me debug this function"
          value={example}
          onValueChange={text => {
            setExample(text)
            draft.clearPreview()
          }}
        />
        <OutlineButton
          disabled={isBusy || problems.length > 0 || !example.trim()}
          onClick={() => void draft.tryExample(example)}
        >
          Try example
        </OutlineButton>
      </MwRow>
      {preview && (
        <Text as="p" role="status">
          {`${preview.fallback ? 'Fallback' : 'Chosen model'}: `}
          {models.find(({ id }) => id === preview.model)?.name ?? preview.model}
          <br />
          <MutedText>{preview.reason}</MutedText>
        </Text>
      )}
    </MwStack>
  )
}
