import { useMemo, useSyncExternalStore } from 'react'
import { bindingRecords } from '#modules/binding/records.ts'
import type { AgentCard, Connector } from '#modules/connector/data.ts'
import { connectorRecords } from '#modules/connector/records.ts'
import { serverPlaceId } from '#src/backend/backend-address.ts'
import { settleCommand } from '#src/backend/modules/settle-command.ts'
import { errorCodeOf } from '#src/lib/error-code.ts'
import { errorText } from '#src/lib/error-text.ts'
import { useKeyed } from '#src/lib/kept-keys.ts'
import type { RunningCommand } from '#src/records/commands/commands.ts'
import { directRequest } from '#src/records/commands/direct-request.ts'
import { useRecords } from '#src/records/records-binding.tsx'
import type { AdvancedSettings, NewConnector } from './connector-source.ts'

/** As many as one request gives. */
const PAGE = 200
const NOT_ADDED = 'The connector wasn’t added. Try again.'

/** The connectors of a server, newest first. What is done with them fails with a sentence that can be shown. */
export function useServerConnectors(serverId: string) {
  const placeId = serverPlaceId(serverId)
  const { views, commands } = useRecords(connectorRecords)
  const bindings = useRecords(bindingRecords).commands
  const keyed = useKeyed()
  const list = views.listForPlace({ placeId, limit: PAGE })
  const { data } = useSyncExternalStore(list.subscribe, list.getSnapshot)
  const connectors = useMemo(() => shownOf(data), [data])

  return useMemo(() => {
    const attachment = (thingId: string) => ({ kind: 'connector', thingId, placeId })
    const remove = async (id: string) => {
      const detaching = bindings.detach(attachment(id), direct('detach', id))
      await unless('NOT_ATTACHED', settleCommand(detaching))
      await settleCommand(commands.remove({ id }, direct('remove', id)))
    }
    return {
      ready: data !== undefined,
      connectors,

      /** Reads them anew. */
      async read(): Promise<readonly Connector[]> {
        await list.refresh()
        const { status, error, data: now } = list.getSnapshot()
        if (status === 'error') throw error
        return shownOf(now)
      },

      discoverAgent: (url: string): Promise<AgentCard> =>
        answerOf(
          commands.discoverAgent({ placeId, url }, direct('discover', placeId)),
          'Couldn’t reach that agent. Check the link and try again.',
        ),

      async add({ name, url, protocol }: NewConnector, { auth, token: typed = '' }: AdvancedSettings = {}) {
        const token = typed.trim()
        const signIn = auth ?? (token ? { kind: 'token' as const } : undefined)
        const wanted = {
          placeId,
          name,
          url,
          ...(protocol && { protocol }),
          ...(signIn && { auth: signIn }),
          ...(token && { token }),
        }
        const create = async (key: string) => {
          const creating = commands.create(wanted, direct('add', placeId, `${key}:create`))
          return { key, id: (await answerOf(creating, NOT_ADDED)).id }
        }
        const { key, id } = await keyed('add', create, { sent: wanted })
        const attaching = bindings.attach(attachment(id), direct('add', placeId, `${key}:attach`))
        try {
          await unless('ALREADY_ATTACHED', settleCommand(attaching))
        } catch (error) {
          // Left there, no thread could use it and its name would be taken.
          // Without a connection that happens as soon as there is one.
          await remove(id).catch(() => void commands.remove({ id }).result)
          throw new Error(NOT_ADDED, { cause: error })
        }
      },

      async refresh(id: string) {
        await settleCommand(commands.refresh({ id }, direct('refresh', id)))
      },

      /** The address at which the person signs in. From there they are sent to `redirect`. */
      async signIn(id: string, redirect: string): Promise<string> {
        const known = shownOf(list.getSnapshot().data).find(connector => connector.id === id)
        if (known && known.auth.kind !== 'oauth') {
          const changing = commands.update({ id, auth: { kind: 'oauth' } }, direct('oauth', id))
          await answerOf(changing, 'Couldn’t switch this connector to OAuth sign-in.')
        }
        const starting = commands.startSignIn({ id, redirect }, direct('startSignIn', id))
        return (await answerOf(starting, 'Couldn’t start OAuth sign-in for this connector.')).url
      },

      remove,
    }
  }, [data, connectors, list, commands, bindings, keyed, placeId])
}

const shownOf = (connectors: readonly Connector[] = []) => connectors.filter(({ status }) => status !== 'removed')

/** The person waits for the outcome, so nothing is stored to be sent later. */
const direct = (deed: string, target: string, key?: string) => directRequest(`connector.${deed}`, target, key)

/** The answer of a command; a refusal without a text of its own says the given one. */
async function answerOf<Answer>(running: RunningCommand<Answer>, otherwise: string): Promise<Answer> {
  const answer = await running.result
  if (answer.ok) return answer.value
  throw errorText(answer.error, '') ? answer.error : new Error(otherwise, { cause: answer.error })
}

/** Waits for a change. A refusal with this code says that it was made before. */
async function unless(code: string, change: Promise<unknown>): Promise<void> {
  try {
    await change
  } catch (error) {
    if (errorCodeOf(error) !== code) throw error
  }
}
