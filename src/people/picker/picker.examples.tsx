import { memberLook } from '../looks/member-look.ts'
import { NewChatDialog } from './new-chat-dialog.tsx'
import { PickPeopleDialog } from './pick-people-dialog.tsx'

const people = ['Mara Lindqvist', 'Tomás Okafor', 'Jonas Berg', 'Ana Kos', 'Ben Adeyemi'].map(name => ({
  id: name,
  member: memberLook({ id: name, name }),
}))
const bots = ['Scout', 'release-notes'].map(name => ({ id: name, member: { name, bot: true } }))
const nothing = () => {}

const picking = {
  title: 'Add people',
  description: 'They see what is written from now on.',
  max: 3,
  action: (count: number) => (count === 1 ? 'Add 1 person' : `Add ${count} people`),
  onPick: nothing,
  onClose: nothing,
}
const chat = { onCreate: async () => {}, onClose: nothing }

export const examples = {}

export const coveringExamples = {
  'new chat': <NewChatDialog {...chat} people={people} bots={bots} />,
  people: <PickPeopleDialog {...picking} people={people} />,
  'people that are read': <PickPeopleDialog {...picking} people={undefined} />,
  'people that couldn’t be read': <PickPeopleDialog {...picking} people={undefined} failed onRetry={nothing} />,
}
