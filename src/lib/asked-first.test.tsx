import { afterEach, beforeEach, expect, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { asActing, askFirst, begunHere, onceAgreed, unasked } from './asked-first.ts'
import { createQueue } from './in-turn.ts'
import { render } from './testing/render.tsx'

const asked: string[] = []
const inAWhile = () => new Promise<void>(resolve => setTimeout(resolve, 20))
const make = () => onceAgreed(null, inAWhile)
const letIn = () => onceAgreed('Lets somebody in', inAWhile)
/** One deed of several calls, as a private channel with its people. */
async function makeAndLetIn() {
  await make()
  await letIn()
}
const startActing = () => askFirst(consequence => void asked.push(JSON.stringify(consequence)))
let stopActing = () => {}

beforeEach(() => {
  stopActing = startActing()
})
afterEach(() => {
  stopActing()
  asked.length = 0
})

const pressed = async (work: () => Promise<unknown>) => {
  let done: Promise<unknown> | undefined
  const { host } = render(<button onClick={() => (done = work())}>Do it</button>)
  await userEvent.click(host)
  await done
}

test('nobody is asked about what they do themselves while somebody acts for them, however late it goes on', async () => {
  await pressed(makeAndLetIn)
  await pressed(() => begunHere(inAWhile()).then(letIn))
  expect(asked).toEqual([])
})

test('who acts for a person asks also for what follows after they have ended', async () => {
  const late = asActing(makeAndLetIn)
  stopActing()
  await late
  expect(asked).toEqual(['"Lets somebody in"'])
})

test('work in a queue is the doing of whoever asked for it', async () => {
  const queue = createQueue()
  const first = asActing(() => queue(makeAndLetIn))
  await pressed(() => queue(makeAndLetIn))
  await first
  expect(asked).toHaveLength(1)
})

test('what the page does by itself asks nobody, but for what nobody is known to have begun', async () => {
  await unasked(makeAndLetIn)
  await inAWhile()
  await letIn()
  expect(asked).toHaveLength(1)
})
