import { BotList } from './bot-list.tsx'

const nothing = () => {}
const bot = (name: string) => ({ id: name, member: { name, bot: true, seed: name } })

export const examples = {
  bots: (
    <BotList
      onOpen={nothing}
      onPause={nothing}
      bots={[
        { ...bot('Scout'), where: '#app · Tidepool', model: 'Sonnet' },
        { ...bot('Tide'), where: 'Direct messages', paused: true },
        bot('A bot with a name that is longer than there is room for beside its buttons'),
      ]}
    />
  ),
  'no bots': <BotList onOpen={nothing} onMake={nothing} bots={[]} />,
}
