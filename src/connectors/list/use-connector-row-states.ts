import { useEffect, useRef, useState } from 'react'
import { failureMessage } from '#src/backend/failure-message.ts'
import { useSteady } from '#src/lib/use-steady.ts'
import { isSameConnector } from '../connector-name.ts'
import type { AdvancedSettings, ConnectorSource } from '../connector-source.ts'
import { waitForSignIn } from './sign-in-wait.ts'

export type ConnectorRowState = {
  readonly busy: '' | 'connect' | 'check' | 'other'
  /** Somebody signs in in the browser. */
  readonly waiting: boolean
  readonly error: string
}

/** What can be done with each row, by its name. */
export type ConnectorRowActions = ReturnType<typeof useConnectorRowStates>['actions']

const IDLE: ConnectorRowState = { busy: '', waiting: false, error: '' }

/** What is under way in each row of a list, as long as the list is shown. */
export function useConnectorRowStates(source: ConnectorSource) {
  const [states, setStates] = useState<ReadonlyMap<string, ConnectorRowState>>(new Map())
  const stateOf = (name: string) => states.get(name) ?? IDLE
  const change = (name: string, changes: Partial<ConnectorRowState>) =>
    setStates(current => new Map(current).set(name, { ...(current.get(name) ?? IDLE), ...changes }))

  const isShown = useRef(false)
  const waits = useRef(new Map<string, () => void>())
  useEffect(() => {
    const running = waits.current
    isShown.current = true
    return () => {
      isShown.current = false
      for (const stop of running.values()) stop()
      running.clear()
    }
  }, [])

  const cancel = (name: string) => {
    waits.current.get(name)?.()
    waits.current.delete(name)
    change(name, { waiting: false })
  }
  /** Answers what the action did; nothing after a failure, which the row then shows. */
  async function run<Answer>(name: string, busy: ConnectorRowState['busy'], action: () => Promise<Answer>) {
    change(name, { busy, error: '' })
    try {
      const answer = await action()
      change(name, { busy: '' })
      return { answer }
    } catch (error) {
      change(name, { busy: '', error: failureMessage(error, 'Something went wrong. Try again.') })
      return undefined
    }
  }

  const actions = useSteady({
    async connect(name: string, settings?: AdvancedSettings) {
      const done = await run(name, 'connect', () => source.onConnect(name, settings))
      if (!done || done.answer === false || !isShown.current) return
      waits.current.get(name)?.()
      // The latest source is asked each time.
      waits.current.set(
        name,
        waitForSignIn(
          name,
          () => actions.refresh(),
          () => cancel(name),
        ),
      )
      change(name, { waiting: true })
    },
    check: (name: string) => run(name, 'check', () => source.onCheck(name)),
    disconnect: (name: string) => run(name, 'other', async () => source.onDisconnect?.(name)),
    remove: (name: string) => run(name, 'other', async () => source.onRemove?.(name)),
    refresh: () => source.onRefresh(),
    cancel,
    /** A connector that was just added has another name in the list than the one that was typed. */
    async connectAdded(typed: string, settings?: AdvancedSettings) {
      const rows = await source.onRefresh().catch(() => [])
      const row = rows.find(({ name }) => isSameConnector(name, typed))
      if (row?.status !== 'ready') await actions.connect(row?.name ?? typed, settings)
    },
  })
  return { stateOf, actions }
}
