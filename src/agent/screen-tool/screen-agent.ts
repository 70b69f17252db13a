import { componentElement } from '#kit/core/state/watch-changes.ts'
import { dropCovering } from '#src/host/drafts/drafts.ts'
import { isExploring } from '../components/exploring.ts'
import type { AllowRequest } from '../finding/allow.ts'
import { createAgent } from '../tools/create-agent.ts'
import { registerTools } from '../tools/register-tools.ts'
import { moveBotCursor } from './bot-cursor.ts'
import { currentBot, runningCall } from './running-call.ts'
import { append, removeById, screenAsks } from './screen-stores.ts'

const ANSWER_TIMEOUT_MS = 120_000

/** Reads and operates this screen for bots, while the person watches and agrees to what only they may allow. */
export const screenAgent = createAgent({ timeout: ANSWER_TIMEOUT_MS, allow: allowStep })

// The browser's own agent gets the same tools, though not while a bot is at work.
if (typeof document !== 'undefined') registerTools(screenAgent, { allow: () => !runningCall() })

/** The component that the cursor was sent to last, if nobody was asked about that. */
let pointedAt: string | undefined

async function allowStep(request: AllowRequest, { signal }: { readonly signal: AbortSignal }): Promise<boolean> {
  // What is opened only to look is closed again before a person could follow.
  if (isExploring()) return true
  // What a press sets off is asked about after it, when its control may be gone.
  const isPressed = request.confirm !== undefined && request.ref === pointedAt
  pointedAt = request.confirm === undefined ? request.ref : undefined
  const element = isPressed ? undefined : componentElement(request.ref)
  if (element) {
    await moveBotCursor(element, signal)
    signal.throwIfAborted()
    if (!element.isConnected || componentElement(request.ref) !== element) {
      throw new Error('This control changed while I moved to it. Read the screen and try again.')
    }
  }
  return request.confirm === undefined || askPerson(request, signal)
}

let asked = 0

function askPerson({ confirm = '', action, label }: AllowRequest, signal: AbortSignal): Promise<boolean> {
  return new Promise(resolve => {
    const id = ++asked
    const answer = (isAllowed: boolean) => {
      signal.removeEventListener('abort', refuse)
      removeById(screenAsks, id)
      if (!isAllowed) dropCovering() // with Enter the person would send what they have just refused
      resolve(isAllowed)
    }
    const refuse = () => answer(false)
    signal.addEventListener('abort', refuse)
    append(screenAsks, { id, bot: currentBot(), sentence: confirm, action, label, answer })
  })
}
