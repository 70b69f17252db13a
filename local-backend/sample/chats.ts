import type { Name } from './people.ts'
import type { Talk } from './talk.ts'

type SampleChat = { readonly members: readonly Name[]; readonly name?: string; readonly talks: readonly Talk[] }

export const chats: readonly SampleChat[] = [
  {
    members: ['mara', 'jonas'],
    talks: [
      {
        hoursAgo: 26,
        lines: [
          { by: 'mara', text: 'Do you have ten minutes for the budget later?' },
          { by: 'jonas', text: 'After four is good. Bring good news.' },
        ],
      },
      {
        hoursAgo: 1,
        lines: [{ by: 'jonas', text: 'The double photo is fixed. We can keep Friday.' }],
      },
    ],
  },
  {
    members: ['priya', 'tom'],
    talks: [
      {
        hoursAgo: 8,
        lines: [
          { by: 'tom', text: 'The crab looks at me when I scroll. Is that on purpose?' },
          { by: 'priya', text: 'It took me two days.' },
          { by: 'tom', text: 'Worth it.' },
        ],
      },
    ],
  },
  {
    name: 'Lisbon trip',
    members: ['lucia', 'mara', 'priya'],
    talks: [
      {
        hoursAgo: 53,
        lines: [
          { by: 'lucia', text: 'Trains are booked! We arrive at 14:20.' },
          { by: 'priya', text: 'I’ve found a place with a roof and a view of the river.' },
          { by: 'mara', text: 'Then I’ll find the restaurants.', reactions: { '😍': ['lucia', 'priya'] } },
        ],
      },
    ],
  },
]
