import type { AvatarMember } from '#src/people/avatars/avatar-member.ts'
import {
  PeoplePickerField,
  PersonPickerItem,
  PickerEmptyState,
  RoleAvatar,
} from '#src/people/picker/people-picker-field.tsx'
import {
  PeoplePicker,
  PeoplePickerGroup,
  PeoplePickerGroupLabel,
  PeoplePickerItem,
  PeoplePickerItemText,
  PeoplePickerList,
} from '#src/people/picker/people-picker.tsx'

/** Whom a channel can be opened to, by the names that the rights have for them. */
export type ViewerChoices = {
  readonly roles: readonly { readonly subject: string; readonly name: string }[]
  readonly people: readonly { readonly subject: string; readonly member: AvatarMember }[]
}

type ViewersPickerProps = ViewerChoices & {
  /** Nothing while it is read. */
  readonly picked: readonly string[] | undefined
  /** It couldn't be read. */
  readonly onRetry?: () => void
  readonly onChange: (picked: readonly string[]) => void
}

export function ViewersPicker({ roles, people, picked, onRetry, onChange }: ViewersPickerProps) {
  const entryOf = (subject: string) => {
    const role = roles.find(known => known.subject === subject)
    if (role) return { name: role.name, role: true }
    const member = people.find(known => known.subject === subject)?.member
    return { name: member?.name ?? subject, member }
  }
  return (
    <PeoplePicker
      multiple
      picked={picked ?? []}
      onPickedChange={onChange}
      disabled={!picked}
      status={picked || onRetry ? 'idle' : 'loading'}
      aria-label="Chosen people and roles"
    >
      <PeoplePickerField find={entryOf} label="Find someone or a role" placeholder="Find someone or a role" />
      <PickerEmptyState
        people={picked}
        failed={onRetry !== undefined}
        onRetry={onRetry}
        what="who can see it"
        empty="Nobody by that name is in this server."
      />
      <PeoplePickerList>
        {picked && (
          <PeoplePickerGroup>
            <PeoplePickerGroupLabel>Roles</PeoplePickerGroupLabel>
            {roles.map(({ subject, name }) => (
              <PeoplePickerItem key={subject} value={subject} label={name}>
                <RoleAvatar size="small" />
                <PeoplePickerItemText />
              </PeoplePickerItem>
            ))}
          </PeoplePickerGroup>
        )}
        {picked && people.length > 0 && (
          <PeoplePickerGroup>
            <PeoplePickerGroupLabel>People</PeoplePickerGroupLabel>
            {people.map(({ subject, member }) => (
              <PersonPickerItem key={subject} value={subject} member={member} />
            ))}
          </PeoplePickerGroup>
        )}
      </PeoplePickerList>
    </PeoplePicker>
  )
}
