import type { SampleChannel } from './talk.ts'

/** The company's own server. */
export const tidepool: readonly SampleChannel[] = [
  {
    name: 'general',
    topic: 'What everybody should know',
    talks: [
      {
        hoursAgo: 98,
        lines: [
          {
            by: 'mara',
            text: 'Morning all. We’re going for the 15th with the offline release. The list is in #app, two things are still open.',
          },
          {
            by: 'jonas',
            text: 'Sync is the scary one. I’d like a full day of testing on a bad connection before we say yes.',
          },
          {
            by: 'lucia',
            text: 'I can take a phone to the harbour wall. There is never any signal there.',
            reactions: { '😂': ['tom', 'priya'], '🙌': ['jonas'] },
          },
          {
            by: 'mara',
            text: 'Then Thursday is harbour day. I’ll bring coffee.',
            reactions: { '☕': ['lucia', 'jonas', 'tom'] },
          },
        ],
      },
      {
        hoursAgo: 51,
        lines: [
          {
            by: 'mara',
            text: '**Release plan**\n\n1. Code freeze on Wednesday at noon\n2. Harbour day on Thursday\n3. Out to a tenth of the people on Friday morning\n\nIf sync loses even one find, we wait a week.',
            pinned: true,
            reactions: { '👍': ['jonas', 'priya', 'tom', 'lucia'] },
          },
          { by: 'tom', text: 'Noon sharp or noon-ish?' },
          { by: 'mara', text: 'Tom.', reactions: { '😂': ['priya', 'lucia', 'jonas'] } },
          { by: 'tom', text: 'Noon sharp. Got it.' },
        ],
      },
      {
        hoursAgo: 3,
        lines: [
          {
            by: 'lucia',
            text: 'The harbour test went well! 214 finds logged without signal, 214 arrived. One photo came twice, details in #app.',
          },
          {
            by: 'priya',
            text: 'That’s the best sentence I’ve read this week.',
            reactions: { '🎉': ['mara', 'tom', 'lucia'] },
          },
          { by: 'mara', text: 'Great work, everybody. @jonas can you look at the double photo before lunch?' },
        ],
      },
    ],
  },
  {
    name: 'app',
    category: 'Making it',
    topic: 'The phone app, from first idea to the store',
    talks: [
      {
        hoursAgo: 74,
        lines: [
          {
            by: 'tom',
            text: 'The map now draws 5,000 finds without dropping a frame on my old phone. It keeps one layer for each zoom step and only fills the one you look at.',
          },
          { by: 'jonas', text: 'Nice. How much memory?' },
          { by: 'tom', text: '38 MB at the worst place, which is Brittany in August.', repliesBack: 1 },
          {
            by: 'jonas',
            text: 'The sync endpoint takes batches of 50 now:\n\n```ts\nawait sync.push(finds.slice(0, 50), { after: lastSeen })\n```\n\nSend `after` from the last answer and nothing is stored twice.',
          },
          { by: 'tom', text: 'And when the answer never comes?' },
          {
            by: 'jonas',
            text: 'Then send the same batch again. Every find carries its own key.',
            reactions: { '💯': ['tom'] },
          },
        ],
      },
      {
        hoursAgo: 2,
        lines: [
          {
            by: 'lucia',
            text: 'Here’s how I got the photo twice: take it without signal, close the app, open it again, walk back into signal.',
            thread: {
              name: 'Photo stored twice',
              lines: [
                { by: 'jonas', text: 'I can see it in the log. The photo gets a new key when the app starts again.' },
                {
                  by: 'tom',
                  text: 'That’s mine. The key is made when the upload begins, not when the photo is taken. Fixing it now.',
                },
                { by: 'lucia', text: 'Happy to go back to the wall. It’s sunny.' },
              ],
            },
          },
          {
            by: 'tom',
            text: 'Fix is up for review: the key now belongs to the photo. @jonas, three files, ten minutes.',
          },
        ],
      },
    ],
  },
  {
    name: 'design',
    category: 'Making it',
    talks: [
      {
        hoursAgo: 29,
        lines: [
          {
            by: 'priya',
            text: 'Which mark for a find that isn’t sent yet? I’ve tried all three on the beach.',
            poll: {
              answers: ['A dashed ring', 'A small cloud', 'A clock'],
              votes: { mara: 0, tom: 0, lucia: 1, jonas: 0 },
            },
          },
          { by: 'lucia', text: 'People asked me what the ring means. Nobody asked about the cloud.' },
          { by: 'priya', text: 'That’s worth more than our votes, honestly.', reactions: { '🎯': ['mara', 'lucia'] } },
          { by: 'mara', text: 'Cloud it is.' },
        ],
      },
      {
        hoursAgo: 5,
        lines: [
          {
            by: 'priya',
            text: 'New empty map screen: one sentence, one button, one crab. The crab is not up for discussion. 🦀',
            reactions: { '🦀': ['tom', 'lucia', 'mara', 'jonas'] },
          },
        ],
      },
    ],
  },
  {
    name: 'Offline release',
    topic: 'The app without signal',
    talks: [
      {
        hoursAgo: 97,
        lines: [
          { by: 'mara', text: 'Everything for the 15th lives here: the board, the threads, the files.' },
          { by: 'jonas', text: 'I’ll put the sync work on the board today.' },
        ],
      },
      {
        hoursAgo: 2,
        lines: [{ by: 'tom', text: 'The double photo has a card now. Two lines of code, one day of looking.' }],
      },
    ],
  },
  {
    name: 'ideas',
    kind: 'forum',
    category: 'Making it',
    topic: 'One idea, one post',
    talks: [
      {
        hoursAgo: 120,
        lines: [
          {
            by: 'tom',
            text: 'Show the tide times next to a find. Half of the questions we get are about when to go back.',
            thread: {
              name: 'Tide times',
              lines: [
                { by: 'mara', text: 'Yes. Is there a free source for them?' },
                { by: 'jonas', text: 'For most of Europe. I’ll make a list.' },
              ],
            },
          },
          {
            by: 'lucia',
            text: 'Let a school class share one account, with a map of its own.',
            thread: { name: 'Maps for school classes', lines: [{ by: 'priya', text: 'I’d love to draw that one.' }] },
          },
        ],
      },
    ],
  },
  {
    name: 'support',
    category: 'People',
    topic: 'What people write to us, and what we answer',
    talks: [
      {
        hoursAgo: 22,
        lines: [
          {
            by: 'lucia',
            text: '“I found a bottle with a letter from 1987, which category is that?” Best ticket of the year.',
          },
          { by: 'tom', text: 'Category: legend.' },
          {
            by: 'lucia',
            text: 'I told her “glass, with paper inside”, and asked for a photo of the letter.',
            reactions: { '❤️': ['mara', 'priya'] },
          },
        ],
      },
    ],
  },
  {
    name: 'hiring',
    category: 'People',
    onlyFor: ['priya'],
    talks: [
      {
        hoursAgo: 46,
        lines: [
          {
            by: 'mara',
            text: 'Two good applications for the second design seat. @priya, would you take the first talks?',
          },
          { by: 'priya', text: 'Yes, Monday and Tuesday afternoon work.' },
        ],
      },
    ],
  },
  { name: 'Stand-up', kind: 'voice' },
  { name: 'Quiet corner', kind: 'voice' },
]
