import { MwRow } from '#design/layout/stacks.tsx'
import { Text } from '#design/type/text.tsx'
import { modelRecords } from '#modules/model/records.ts'
import { useNativeView } from '#src/backend/modules/native-view.ts'
import { ProviderMark } from '#src/models/makers/provider-mark.tsx'
import { LabelledSection } from '#src/people/cards/member-card.tsx'

type BotModelProps = { readonly placeId: string; readonly model: string | undefined }

/** On which model a bot runs. */
export function BotModel({ placeId, model }: BotModelProps) {
  const { data } = useNativeView(modelRecords, 'list', { placeId })
  if (!data) return null
  const known = data.find(({ id }) => id === model)
  return (
    <LabelledSection label="Model">
      <MwRow gap={2}>
        {known && <ProviderMark provider={known.maker} />}
        <Text>{known?.name ?? model ?? 'Automatic routing'}</Text>
      </MwRow>
    </LabelledSection>
  )
}
