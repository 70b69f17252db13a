import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import { RouterContextProvider } from '@tanstack/react-router'
import '#design/sheets.css'
import type { LiveTransport } from '#live/live-transport.ts'
import { FakeModules } from '#src/backend/modules/testing/fake-modules.tsx'
import { routerAt } from '#src/navigation/testing/router-at.ts'
import { ChannelRoom } from '../room/channel-room.tsx'
import type { ChatRoom } from '../room/chat-room.ts'
import { useChatOutbox } from '../send-queue/use-chat-outbox.ts'
import { ME, placesInMemory } from '../testing/places-in-memory.ts'
import { ChannelPane } from './channel-pane.tsx'

const people = ['ana', 'bo', 'cy', ME]
const words = [
  'Short',
  'Something that takes a little longer to say, with **some** marks and `code` in it.',
  'Look at https://tidepool.example/station/4',
  'One\n\nTwo\n\nThree',
]
const quiet: LiveTransport = { subscribe: async () => () => {}, onReconnect: () => () => {}, reset() {} }
const frame = () => new Promise(requestAnimationFrame)

/** A conversation on the page, with all of its messages loaded. */
async function openConversation(count: number) {
  const places = placesInMemory(() => {})
  for (const id of ['c1', 'c2']) {
    places.fill(`channel:${id}`, id === 'c1' ? count : 60, index => ({
      by: people[index % people.length] ?? ME,
      text: `${words[index % words.length]} ${index}`,
    }))
  }
  const call = async (name: string, input?: unknown) => places.answers[name]?.(Object(input))
  let room: ChatRoom | undefined
  function Workspace({ id }: { readonly id: string }) {
    const pendingSends = useChatOutbox()
    return (
      <ChannelRoom room="s1" channelId={id} pendingSends={pendingSends}>
        {chat => {
          room = chat
          return <ChannelPane room={chat} me={{ id: ME, name: ME }} channel={{ _id: id, name: id }} />
        }}
      </ChannelRoom>
    )
  }
  const host = document.body.appendChild(document.createElement('div'))
  host.style.cssText = 'display: flex; float: left; height: 600px; width: 600px'
  const root = createRoot(host)
  const backend = { client: { call }, transport: quiet }
  const router = routerAt('/channels/s1/c1')
  const show = (id: string) =>
    flushSync(() =>
      root.render(
        <FakeModules backend={backend} viewerId={ME}>
          <RouterContextProvider router={router}>
            <Workspace id={id} />
          </RouterContextProvider>
        </FakeModules>,
      ),
    )
  const until = async (isReached: () => boolean) => {
    for (let frames = 0; !isReached(); frames++) {
      if (frames > 2000) throw new Error('It takes too long.')
      await frame()
    }
  }
  const shows = (text: string) => host.textContent.includes(text)
  for (const id of ['c2', 'c1']) {
    show(id)
    await until(() => room?.loaded === true && shows(String((id === 'c1' ? count : 60) - 1)))
  }
  await until(() => {
    room?.loadOlder()
    return room?.done === true
  })
  return { host, show, shows, until, room: () => room, log: host.querySelector('[role=log]') }
}

const long = await openConversation(10_000)
const short = await openConversation(60)
type Conversation = typeof long

/** Until the newest message of another place is there, and back. */
async function switchPlaces({ show, shows, until }: Conversation, newest: string) {
  show('c2')
  await until(() => shows('59'))
  show('c1')
  await until(() => shows(newest))
}

let sent = 0
async function write({ room, shows, until }: Conversation) {
  sent++
  void room()?.send({ text: `Own message ${sent}` })
  await Promise.resolve()
  await until(() => shows(`Own message ${sent}`))
}

/** The space before the first message, in pixels. */
const LIST_PADDING = 16
const STEPS = 20
/** Scrolls up half a view at a time, and fails when a frame shows a place without a message. */
async function scroll({ log }: Conversation) {
  const rows = log?.querySelector('[id^=message-]')?.closest('[style*=translate]')?.parentElement?.children
  if (!log || !rows) throw new Error('There are no messages.')
  const { top, bottom } = log.getBoundingClientRect()
  for (let step = 0; step < STEPS; step++) {
    log.scrollTop += step < STEPS / 2 ? -400 : 400
    await frame()
    const edges = Array.from(rows, row => row.getBoundingClientRect())
    for (const y of [top + 40, (top + bottom) / 2]) {
      if (!edges.some(row => row.top <= y && row.bottom >= y)) throw new Error('A frame shows a gap.')
    }
  }
}

const centerOf = (element: Element) => {
  const { top, bottom } = element.getBoundingClientRect()
  return (top + bottom) / 2
}
/** With the line of its day and its distance from the others. */
const rowOf = (id: string) => long.host.querySelector(`[id="message-${id}"]`)?.closest('[style*=translate]') ?? null
const targets = [5000, 300, 9700].map(index => long.room()?.messages[index])

/** Goes to the message, and gives its row once all around it is drawn. */
async function jumpTo({ id, created_at }: ChatRoom['messages'][number]) {
  long.room()?.jump('c1', id, created_at, true)
  await long.until(() => rowOf(id) !== null)
  for (let frames = 0; frames < 10; frames++) await frame()
  return rowOf(id)
}

/** How far from the middle jumps land. */
async function jumpBeside() {
  let worst = 0
  for (const message of targets) {
    const row = message && (await jumpTo(message))
    if (!row || !long.log) throw new Error('The message isn’t there.')
    // The space before the messages doesn't count.
    worst = Math.max(worst, Math.abs(centerOf(row) - centerOf(long.log) - LIST_PADDING / 2))
  }
  return worst
}

/** How far the text being read moves while older messages come in above it. */
async function moveReader() {
  const [first] = targets
  const { log, room } = long
  if (!first || !log || !(await jumpTo(first))) throw new Error('The message isn’t there.')
  let worst = 0
  for (let page = 0; page < 6; page++) {
    log.scrollTop = page % 2 === 0 ? 0 : 900
    for (let frames = 0; frames < 4; frames++) await frame()
    const middle = centerOf(log)
    const row = [...log.querySelectorAll('[id^=message-]')].find(one => one.getBoundingClientRect().bottom > middle)
    const before = row && centerOf(row)
    const count = room()?.messages.length ?? 0
    room()?.loadOlder()
    for (let frames = 0; frames < 20 || room()?.messages.length === count; frames++) {
      await frame()
      if (row && before !== undefined) worst = Math.max(worst, Math.abs(centerOf(row) - before))
    }
  }
  return worst
}

export const benches = [
  {
    name: 'going to another channel and back to one of 10,000 messages, against one of 60',
    atMost: 1.5,
    run: () => switchPlaces(long, '9999'),
    baseline: () => switchPlaces(short, '59'),
  },
  {
    name: 'an own message below 10,000, against 60',
    atMost: 1.5,
    run: () => write(long),
    baseline: () => write(short),
  },
  {
    name: 'scrolling through 10,000 messages, against 60',
    atMost: 1.4,
    run: () => scroll(long),
    baseline: () => scroll(short),
  },
  { name: 'a jump within 10,000 messages lies so far from the middle', atMost: 0, px: jumpBeside },
  { name: 'the text being read moves so far when older messages come in', atMost: 0, px: moveReader },
]
