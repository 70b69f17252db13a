import { useState } from 'react'
import { failureMessage } from '#src/backend/failure-message.ts'
import { useFormError } from '#src/forms/use-form-error.ts'
import { useIsShown } from '#src/lib/use-effects.ts'
import type { AdvancedSettings, ConnectorAdding, NewConnector } from '../connector-source.ts'

export type OnAdded = (name: string, settings?: AdvancedSettings, protocol?: 'mcp' | 'a2a') => void

/** Adds one connector at a time, and keeps what went wrong until somebody tries again. */
export function useConnectorAdding(onAdd: ConnectorAdding['onAdd'], onAdded: OnAdded) {
  const [pending, setPending] = useState('')
  const [error, setError] = useFormError()
  const isShown = useIsShown()

  async function add(connector: NewConnector, settings?: AdvancedSettings) {
    if (pending) return
    setPending(connector.url)
    setError('')
    try {
      await onAdd(connector, settings)
      // If the dialog was closed meanwhile, the connector shows in the list.
      if (isShown()) onAdded(connector.name, settings, connector.protocol ?? 'mcp')
    } catch (failure) {
      setPending('')
      setError(failureMessage(failure, 'Something went wrong. Try again.'))
    }
  }
  return { /** The link that is being added. */ pending, error, setError, add }
}

export type ConnectorAddingState = ReturnType<typeof useConnectorAdding>
