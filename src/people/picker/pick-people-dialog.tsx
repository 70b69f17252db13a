import { Button } from '#design/button/button.tsx'
import { DialogHeading, MwDialogFooter } from '#design/overlays/dialog-parts.tsx'
import { OpenDialog } from '#design/overlays/dialog.tsx'
import { MutedText } from '#design/type/text.tsx'
import {
  PeopleCutNote,
  PeoplePickerField,
  PersonPickerItem,
  PickerEmptyState,
  PickerMatchCount,
  type ReadList,
} from './people-picker-field.tsx'
import { PeoplePicker, PeoplePickerList } from './people-picker.tsx'
import { type PickerEntry, useCappedPicks } from './use-capped-picks.ts'

type PickPeopleDialogProps = ReadList<PickerEntry> & {
  readonly title: string
  readonly description: string
  readonly max: number
  /** Names the button by how many are picked. */
  readonly action: (count: number) => string
  readonly onPick: (ids: readonly string[]) => void
  readonly onClose: () => void
}

/** Picks people for something that exists already. */
export function PickPeopleDialog(props: PickPeopleDialogProps) {
  const { title, description, people, max, action, areCut, failed, onPick, onClose } = props
  const { picked, pick, isOff } = useCappedPicks(max)
  const entryOf = (id: string) => {
    const member = people?.find(entry => entry.id === id)?.member
    return { name: member?.name ?? id, member }
  }
  return (
    <OpenDialog onClose={onClose}>
      <DialogHeading title={title}>{description}</DialogHeading>
      <PeoplePicker
        multiple
        picked={picked}
        onPickedChange={pick}
        status={people || failed ? 'idle' : 'loading'}
        aria-label={title}
      >
        <PeoplePickerField find={entryOf} label="Find someone" placeholder="Find someone" />
        <PickerMatchCount />
        <PickerEmptyState {...props} what="people" empty="Nobody by that name shares a server with you." />
        <PeoplePickerList>
          {people?.map(({ id, member }) => (
            <PersonPickerItem key={id} value={id} member={member} disabled={isOff(id)} />
          ))}
        </PeoplePickerList>
        {areCut && <PeopleCutNote />}
      </PeoplePicker>
      <MwDialogFooter justify="between">
        <MutedText>{picked.length > 0 ? `${picked.length} of up to ${max} picked` : `Pick up to ${max}`}</MutedText>
        <Button
          disabled={picked.length === 0}
          data-agent-confirm="Lets somebody into this chat, who then reads all of it"
          onClick={() => onPick(picked)}
        >
          {action(picked.length)}
        </Button>
      </MwDialogFooter>
    </OpenDialog>
  )
}
