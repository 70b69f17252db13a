import { MwStack } from '#design/layout/stacks.tsx'
import { ConversationIntro, OnlyYouNotice } from './conversation-notes.tsx'
import { DayDivider, Divider, DividerLabel, NewMessagesDivider } from './dividers.tsx'
import { RecordActor, RecordDetail, RecordLine, RecordMeta, RecordSentence } from './record-line.tsx'

const nothing = () => {}

export const examples = {
  dividers: (
    <MwStack gap={4}>
      <DayDivider at={Date.UTC(2026, 4, 3)} />
      <NewMessagesDivider />
      {(['plain', 'separator', 'border'] as const).map(variant => (
        <Divider key={variant} variant={variant}>
          <DividerLabel>{variant}</DividerLabel>
        </Divider>
      ))}
      <Divider align="start">from the start</Divider>
    </MwStack>
  ),
  'the start of a conversation': (
    <ConversationIntro title="Welcome to #release" description="This is where releases are planned and watched." />
  ),
  'only for one person': (
    <MwStack>
      <OnlyYouNotice />
      <OnlyYouNotice onDismiss={nothing} />
    </MwStack>
  ),
  records: (
    <MwStack>
      <RecordLine defaultOpen>
        <RecordSentence time="9:41 AM">
          <RecordActor render={<a href="#mara" />}>Mara</RecordActor> moved a card to Doing
          <RecordMeta>HL-12</RecordMeta>
        </RecordSentence>
        <RecordDetail>Make the sidebar remember its width.</RecordDetail>
      </RecordLine>
      <RecordLine plain>
        <RecordSentence>
          <RecordActor>Tomás</RecordActor> left the thread
        </RecordSentence>
      </RecordLine>
    </MwStack>
  ),
}
