import { Text } from '#design/type/text.tsx'
import { modelRecords } from '#modules/model/records.ts'
import { useNativeView } from '#src/backend/modules/native-view.ts'
import { ModelLabel } from '#src/models/picker/model-label.tsx'
import { BotRoutingSettings } from '#src/models/routing-editor/bot-routing-settings.tsx'
import { toShownModel } from '#src/models/shown-model.ts'
import { LabelledSection } from '#src/people/cards/member-card.tsx'
import type { ChatNativeBot } from '#src/places/directory/chat-bot.ts'

type BotModelProps = {
  readonly placeId: string
  readonly bot: Pick<ChatNativeBot, 'id' | 'name' | 'model' | 'routingEnabled'>
  readonly canEdit: boolean
}

/** On which model a bot runs. Its maker can choose another. */
export function BotModel({ placeId, bot, canEdit }: BotModelProps) {
  const { data } = useNativeView(modelRecords, 'list', { placeId })
  if (!data) return null
  const models = data.map(toShownModel)
  if (canEdit) return <BotRoutingSettings bot={bot} models={models} />
  // A routing holds over the model that was chosen before it.
  const chosen = bot.routingEnabled ? undefined : bot.model
  const known = models.find(({ id }) => id === chosen)
  return (
    <LabelledSection label="Model">
      {known ? <ModelLabel model={known} /> : <Text>{chosen ?? 'Automatic routing'}</Text>}
    </LabelledSection>
  )
}
