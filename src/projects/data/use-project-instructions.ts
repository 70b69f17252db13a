import { useRef } from 'react'
import { randomId } from '#core/random-id.ts'
import { bindingRecords } from '#modules/binding/records.ts'
import { instructionsRecords } from '#modules/instructions/records.ts'
import { failureMessage } from '#src/backend/failure-message.ts'
import { useNativeView } from '#src/backend/modules/native-view.ts'
import { errorCodeOf } from '#src/lib/error-code.ts'
import type { CommandResult } from '#src/records/commands/commands.ts'
import { directRequest } from '#src/records/commands/direct-request.ts'
import { useRecords } from '#src/records/records-binding.tsx'

type ProjectInstructions = {
  readonly ready: boolean
  readonly text: string
  readonly updatedById?: string
  /** In epoch milliseconds. */
  readonly updatedAt?: number
  readonly save: (text: string) => Promise<void>
}

const NOT_SAVED = 'Couldn’t save instructions. Try again.'
const kind = 'instructions'

/** What the bots at a place always read: an instruction that is attached to it. */
export function useProjectInstructions(placeId: string): ProjectInstructions {
  const bindings = useRecords(bindingRecords).commands
  const instructions = useRecords(instructionsRecords).commands
  const attached = useNativeView(bindingRecords, 'list', { placeId }).data
  const attachedId = attached?.find(binding => binding.kind === kind)?.thingId
  const { data: instruction, error } = useNativeView(
    instructionsRecords,
    'get',
    attachedId ? { id: attachedId } : undefined,
  )
  const isKnown = !attachedId || instruction !== undefined || errorCodeOf(error) === 'NOT_FOUND'
  const ready = attached !== undefined && isKnown
  /** One that was made and couldn't be attached. The backend lets nobody make a second one. */
  const madeId = useRef<string>(undefined)

  const save = async (text: string) => {
    if (!ready) throw new Error('Still loading. Try again in a moment.')
    const saveId = randomId()
    /** The person waits for the outcome. */
    const direct = (command: string, target: string) => directRequest(`instructions.${command}`, target, saveId)
    const remove = async (id: string) => {
      succeeded(await bindings.detach({ kind, thingId: id, placeId }, direct('detach', placeId)).result, 'NOT_ATTACHED')
      succeeded(await instructions.remove({ id }, direct('remove', id)).result)
    }
    /** False when it was removed elsewhere. */
    const update = async (id: string, replaces?: typeof instruction) => {
      const { result } = instructions.update({ id, text }, { ...direct('update', id), replaces })
      return succeeded(await result, 'NOT_FOUND') !== undefined
    }
    const create = async () => {
      const written = { title: 'Project instructions', text, position: 0 }
      return succeeded(await instructions.create(written, direct('create', placeId)).result)?.id
    }
    const attach = async (id: string) => {
      const { settled } = bindings.attach({ kind, thingId: id, placeId }, direct('attach', placeId))
      await settled.catch((cause: unknown) => {
        if (errorCodeOf(cause) === 'ALREADY_ATTACHED') return
        throw new Error('Saved instructions, but couldn’t attach them to this project.', { cause })
      })
    }

    if (!text.trim()) return attachedId ? remove(attachedId) : undefined
    if (attachedId && (await update(attachedId, instruction))) return
    if (!madeId.current || !(await update(madeId.current))) madeId.current = await create()
    if (madeId.current) await attach(madeId.current)
    madeId.current = undefined
  }

  return {
    ready,
    text: instruction?.text ?? '',
    ...(instruction && { updatedById: instruction.createdBy, updatedAt: Date.parse(instruction.updatedAt) }),
    save,
  }
}

/** The answer. A refusal is thrown, but for the code that the caller can do with. */
function succeeded<Answer>(result: CommandResult<Answer>, expected?: string): Answer | undefined {
  if (result.ok) return result.value
  if (result.error.code === expected) return undefined
  throw new Error(failureMessage(result.error, NOT_SAVED), { cause: result.error })
}
