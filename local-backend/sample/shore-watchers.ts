import type { SampleChannel } from './talk.ts'

/** A public server for everybody who uses the app. */
export const shoreWatchers: readonly SampleChannel[] = [
  {
    name: 'general',
    topic: 'Hello from the beach',
    talks: [
      {
        hoursAgo: 70,
        lines: [
          { by: 'lucia', text: 'Welcome! Tell us where you walk, and what you found last.' },
          { by: 'jonas', text: 'Between Cuxhaven and the next ice cream. Mostly shells, once a shoe.' },
        ],
      },
    ],
  },
  {
    name: 'finds',
    topic: 'Show what the sea brought',
    talks: [
      {
        hoursAgo: 6,
        lines: [
          { by: 'priya', text: 'A whole sea urchin, not a scratch on it. It was right at the high water line.' },
          { by: 'lucia', text: 'Lovely! Did you leave it there?' },
          {
            by: 'priya',
            text: 'Of course. It has a photo and a place on the map now.',
            reactions: { '🐚': ['lucia', 'tom'] },
          },
        ],
      },
    ],
  },
]
