import { type SubmitEvent, useState } from 'react'
import { MwButtonSpinner } from '#design/button/button-spinner.tsx'
import { Button } from '#design/button/button.tsx'
import { LabelledField } from '#design/fields/field.tsx'
import { Input } from '#design/fields/input.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { DialogHeading, MwDialogFooter } from '#design/overlays/dialog-parts.tsx'
import { OpenDialog } from '#design/overlays/dialog.tsx'
import { MutedText } from '#design/type/text.tsx'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { failureMessage } from '#src/backend/failure-message.ts'
import { useBusy } from '#src/forms/use-busy.ts'
import {
  PeopleCutNote,
  PeoplePickerField,
  PersonPickerItem,
  PickerEmptyState,
  PickerMatchCount,
  type ReadList,
} from './people-picker-field.tsx'
import { PeoplePicker, PeoplePickerGroup, PeoplePickerGroupLabel, PeoplePickerList } from './people-picker.tsx'
import { type PickerEntry, useCappedPicks } from './use-capped-picks.ts'

export type NewChatRequest = {
  readonly kind: 'chat' | 'voice'
  /** May be empty. */
  readonly name: string
  readonly people: readonly string[]
  readonly bots: readonly string[]
}

type NewChatDialogProps = ReadList<PickerEntry> & {
  readonly bots: readonly PickerEntry[] | undefined
  readonly max?: number
  readonly onCreate: (request: NewChatRequest) => Promise<unknown>
  readonly onClose: () => void
}

/** Starts a chat or a call with whoever is picked. What was picked stays when that fails. */
export function NewChatDialog(props: NewChatDialogProps) {
  const { people, bots, max = 9, areCut, failed, onCreate, onClose } = props
  const { picked, pick, isOff } = useCappedPicks(max)
  const [name, setName] = useState('')
  const [starting, setStarting] = useState<NewChatRequest['kind']>()
  const isBot = (id: string) => bots?.some(bot => bot.id === id) ?? false

  const [isBusy, start] = useBusy(async (kind: NewChatRequest['kind']) => {
    setStarting(kind)
    try {
      await onCreate({
        kind,
        name: name.trim(),
        people: picked.filter(id => !isBot(id)),
        bots: picked.filter(isBot),
      })
      onClose()
    } catch (error) {
      defaultToaster.error(failureMessage(error, "Couldn't start it"))
    }
  })
  const submit = (event: SubmitEvent) => {
    event.preventDefault()
    void start('chat')
  }

  const entryOf = (id: string) => {
    const member = [...(people ?? []), ...(bots ?? [])].find(entry => entry.id === id)?.member
    return { name: member?.name ?? id, member }
  }
  const group = (label: string, entries: readonly PickerEntry[] = []) =>
    entries.length > 0 && (
      <PeoplePickerGroup>
        <PeoplePickerGroupLabel>{label}</PeoplePickerGroupLabel>
        {entries.map(({ id, member }) => (
          <PersonPickerItem key={id} value={id} member={member} disabled={isOff(id)} />
        ))}
      </PeoplePickerGroup>
    )

  return (
    <OpenDialog onClose={onClose} data-follow-ignore="">
      <MwStack as="form" gap={4} onSubmit={submit}>
        <DialogHeading title="New chat">Pick who's in it. You can add or remove people and bots later.</DialogHeading>
        <PeoplePicker
          multiple
          picked={picked}
          onPickedChange={pick}
          status={people || failed ? 'idle' : 'loading'}
          aria-label="New chat"
        >
          <PeoplePickerField find={entryOf} label="Find people and bots" placeholder="Find people and bots" />
          <PickerMatchCount />
          <PickerEmptyState {...props} what={bots ? 'people' : 'people and bots'} empty="Nobody by that name." />
          <PeoplePickerList>
            {group('People', people)}
            {group('Bots', bots)}
          </PeoplePickerList>
          {areCut && <PeopleCutNote />}
        </PeoplePicker>
        <LabelledField label="Name">
          <Input value={name} onValueChange={setName} placeholder="Optional" maxLength={100} />
        </LabelledField>
        <MwDialogFooter justify="between">
          <MutedText>{picked.length > 0 ? `${picked.length} picked` : 'Just you for now'}</MutedText>
          <MwRow>
            <Button
              variant="secondary"
              disabled={isBusy}
              aria-busy={isBusy && starting === 'voice'}
              onClick={() => void start('voice')}
            >
              {isBusy && starting === 'voice' ? <MwButtonSpinner /> : <MwIcon name="phone" />}
              Start with a call
            </Button>
            <Button type="submit" disabled={isBusy} aria-busy={isBusy && starting === 'chat'}>
              <MwButtonSpinner />
              Start chat
            </Button>
          </MwRow>
        </MwDialogFooter>
      </MwStack>
    </OpenDialog>
  )
}
