import { memberLook } from '#src/people/looks/member-look.ts'
import { ForwardPicker } from './forward-picker.tsx'
import { QuickSwitcherDialog } from './quick-switcher-dialog.tsx'

const nothing = () => {}
const member = (name: string) => ({ id: name, member: memberLook({ id: name, name }) })
const channel = (name: string, server = 'Tidepool') => ({ id: `${name} ${server}`, name, server })

const lists = {
  dms: [
    { ...member('Mara Lindqvist'), unread: true },
    { id: 'Scout', member: { name: 'Scout', bot: true } },
  ],
  text: [
    { ...channel('general'), unread: true },
    { ...channel('release-notes'), mark: { icon: 'rocket', color: 'teal' } as const },
    { ...channel('ideas', 'Harborlight'), forum: true },
  ],
  voice: [channel('Lounge')],
  servers: [member('Tidepool'), { ...member('Harborlight'), unread: true }],
  people: ['Tomás Okafor', 'Jonas Berg', 'Ana Kos'].map(member),
  actions: [
    {
      id: 'theme',
      label: 'Change the theme',
      icon: 'palette',
      items: ['Light', 'Dark'].map(label => ({ id: label, label, onRun: nothing })),
    },
    { id: 'settings', label: 'Settings', icon: 'settings', keys: '⌘ ,', onRun: nothing },
  ] as const,
  onGo: nothing,
  onClose: nothing,
}

export const examples = {}

export const coveringExamples = {
  'quick switcher': <QuickSwitcherDialog {...lists} />,
  'people that couldn’t be read': <QuickSwitcherDialog {...lists} people={[]} failed="people" onRetry={nothing} />,
  'forward to': <ForwardPicker dms={lists.dms} channels={lists.text} onPick={nothing} onClose={nothing} />,
}
