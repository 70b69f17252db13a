import { expect, test } from 'vitest'
import { type IntroPlace, introSentence, introTitle } from './intro-texts.ts'

const welcome = { serverName: 'Tidepool', steps: ['bot', 'project'], allDone: false } as const
const place = { name: 'general', dm: false, thread: false } as const

test.each<[IntroPlace, string, string]>([
  [place, 'Welcome to #general', 'This is the start of the channel.'],
  [{ ...place, thread: true }, 'Welcome to general', 'This is the start of this thread.'],
  [{ ...place, dm: 'group', name: 'Crew' }, 'Crew', 'This is the start of the Crew group.'],
  [{ ...place, dm: true, name: 'Ana' }, 'Ana', 'This is the start of your direct messages with Ana.'],
  [{ ...place, dm: true, name: 'Ana', composerLabel: 'Reply' }, 'Ana', 'This is the start of this thread.'],
  [{ ...place, welcome }, 'Welcome to Tidepool', "This is the start of the server. Here's something to try."],
  [
    { ...place, welcome: { ...welcome, steps: ['invite', 'bot'] } },
    'Welcome to Tidepool',
    "Your server is ready. Here's how to get it going.",
  ],
  [{ ...place, welcome: { ...welcome, allDone: true } }, 'Welcome to Tidepool', 'This is the start of the server.'],
])('%o', (shown, title, sentence) => expect([introTitle(shown), introSentence(shown)]).toEqual([title, sentence]))
