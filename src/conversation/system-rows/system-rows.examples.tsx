import { useState } from 'react'
import { MwStack } from '#design/layout/stacks.tsx'
import { BotEventRow } from './bot-event-row.tsx'
import { CardLink } from './card-link.tsx'
import { SavedRequestDialog } from './saved-request-dialog.tsx'
import { JoinRow, ModerationRow, PinNotice } from './system-lines.tsx'
import { ThreadHeader } from './thread-header.tsx'

const nothing = () => {}
const AT = Date.UTC(2026, 4, 3, 9, 41)
const wave = { emoji: '👋', count: 2, mine: false, names: ['Ben', 'Ada'] }
const helper = { name: 'Release helper', bot: true, seed: 'b1' }
const made = { kind: 'spawned', by: 'Mara', bot: 'Release helper', member: helper } as const

function Request({ startsOpen = false }: { readonly startsOpen?: boolean }) {
  const [isOpen, setOpen] = useState(startsOpen)
  return <SavedRequestDialog text="Watch the release and say when it is done." open={isOpen} onOpenChange={setOpen} />
}

export const examples = {
  'what happened': (
    <MwStack gap={4}>
      <PinNotice pin={{ by: 'Mara', messageId: 'm1', at: AT }} onOpen={nothing} onShowPins={nothing} />
      <ModerationRow mod={{ by: 'Mara', target: 'Ben', action: 'timeout', minutes: 60 }} />
      <JoinRow name="Ada" onReact={nothing} />
      <JoinRow name="Ada" reactions={[wave]} onReact={nothing} />
      <JoinRow name="Ada" mine />
      <BotEventRow event={made} requestSaved>
        <Request />
      </BotEventRow>
      <BotEventRow event={{ ...made, prompt: 'Watch the release and say when it is done.' }} />
      <BotEventRow event={{ kind: 'dismissed', bot: 'Release helper', idle: true }} />
      <BotEventRow event={{ ...made, lead: true, prompt: 'Make the sidebar remember its width.' }} at={AT} />
    </MwStack>
  ),
  'a card made from a message': (
    <MwStack gap={2}>
      <CardLink ticketKey="HL-12" title="Remember the width of the sidebar" status="Doing" onOpen={nothing} />
      <CardLink onOpen={nothing} />
    </MwStack>
  ),
  'the head of a thread': (
    <MwStack gap={4}>
      <ThreadHeader name="Failing checks" archived />
      <ThreadHeader name="Failing checks">Two of 214 checks failed.</ThreadHeader>
    </MwStack>
  ),
}

export const coveringExamples = { 'a saved request': <Request startsOpen /> }
