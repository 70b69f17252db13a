import { PlaceIntro } from './place-intro.tsx'

const bots = [
  { name: 'Scout', bot: true, seed: 'b1' },
  { name: 'Ada', bot: true, seed: 'b2' },
]
const nothing = () => {}
const place = { name: 'general', dm: false, thread: false } as const
const welcome = {
  serverName: 'Tidepool',
  done: ['invite'],
  bots,
  onInvite: nothing,
  onTryBot: nothing,
  onStartProject: nothing,
  onAsk: nothing,
}

export const examples = {
  'a channel': <PlaceIntro {...place} />,
  'a new server': <PlaceIntro {...place} welcome={welcome} />,
  'a server that is set up': <PlaceIntro {...place} welcome={{ ...welcome, done: ['invite', 'bot', 'project'] }} />,
}
