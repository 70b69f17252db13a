import type { ComponentProps } from 'react'
import { Avatar, MwAvatarFallback } from '#design/avatar/avatar.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { Empty } from '#design/notices/empty.tsx'
import { LoadFailedInline } from '#design/states/load-failed.tsx'
import { Caption, MutedText } from '#design/type/text.tsx'
import type { AvatarMember } from '../avatars/avatar-member.ts'
import { MemberAvatar } from '../avatars/member-avatar.tsx'
import {
  PeoplePickerChip,
  PeoplePickerChipLabel,
  PeoplePickerChipRemove,
  PeoplePickerChips,
  PeoplePickerEmpty,
  PeoplePickerInput,
  PeoplePickerItem,
  PeoplePickerItemText,
  PeoplePickerStatus,
  PeoplePickerValue,
} from './people-picker.tsx'

/** What a picked value stands for. */
export type PickedEntry = { readonly name: string; readonly member?: AvatarMember; readonly role?: boolean }

type PeoplePickerFieldProps = {
  readonly find: (value: string) => PickedEntry
  readonly label: string
  readonly placeholder: string
  readonly autoFocus?: boolean
}

/** Shows who is picked, and searches for more. */
export const PeoplePickerField = ({ find, label, placeholder, autoFocus = true }: PeoplePickerFieldProps) => (
  <PeoplePickerChips>
    <PeoplePickerValue>
      {picked => (
        <>
          {picked.map(value => (
            <Chip key={value} value={value} entry={find(value)} />
          ))}
          <PeoplePickerInput
            // oxlint-disable-next-line jsx-a11y/no-autofocus -- the dialog was opened to search
            autoFocus={autoFocus}
            aria-label={label}
            placeholder={picked.length > 0 ? 'Add more…' : placeholder}
          />
        </>
      )}
    </PeoplePickerValue>
  </PeoplePickerChips>
)

const Chip = ({ value, entry }: { readonly value: string; readonly entry: PickedEntry }) => (
  <PeoplePickerChip value={value}>
    {entry.member && <MemberAvatar member={entry.member} size="extraSmall" />}
    {entry.role && <RoleAvatar size="extraSmall" />}
    <PeoplePickerChipLabel>{entry.name}</PeoplePickerChipLabel>
    <PeoplePickerChipRemove aria-label={`Remove ${entry.name}`} />
  </PeoplePickerChip>
)

/** Stands for everybody who has a role. */
export const RoleAvatar = ({ size }: Pick<ComponentProps<typeof Avatar>, 'size'>) => (
  <Avatar size={size}>
    <MwAvatarFallback>
      <MwIcon name="shield" size={size === 'extraSmall' ? 'small' : 'medium'} />
    </MwAvatarFallback>
  </Avatar>
)

type PersonPickerItemProps = { readonly member: AvatarMember; readonly value: string; readonly disabled?: boolean }

export const PersonPickerItem = ({ member, value, disabled }: PersonPickerItemProps) => (
  <PeoplePickerItem value={value} label={member.name} disabled={disabled}>
    <MemberAvatar member={member} size="small" />
    <PeoplePickerItemText />
  </PeoplePickerItem>
)

/** Says how many can be picked now. */
export const PickerMatchCount = () => (
  <PeoplePickerStatus>
    {({ loading, count }) => <Caption>{loading ? 'Loading…' : count === 1 ? '1 match' : `${count} matches`}</Caption>}
  </PeoplePickerStatus>
)

/** A list to pick from, as far as it is read. */
export type ReadList<Entry = unknown> = {
  /** Nothing while they are read. */
  readonly people: readonly Entry[] | undefined
  /** There are more than these. */
  readonly areCut?: boolean
  readonly failed?: boolean
  readonly retrying?: boolean
  readonly onRetry?: () => void
}

type PickerEmptyStateProps = ReadList & {
  /** What is read. */
  readonly what: string
  /** Said while nobody matches. */
  readonly empty: string
}

export const PickerEmptyState = ({ people, failed, retrying, onRetry, what, empty }: PickerEmptyStateProps) => (
  <>
    {!people && failed && onRetry && (
      <Empty>
        <LoadFailedInline what={what} retrying={retrying} onRetry={onRetry} />
      </Empty>
    )}
    {people && (
      <PeoplePickerEmpty>
        <MutedText>{empty}</MutedText>
      </PeoplePickerEmpty>
    )}
  </>
)

/** Where people have been left out of a long list. */
export const PeopleCutNote = () => <Caption>Not everybody you know is listed here.</Caption>
