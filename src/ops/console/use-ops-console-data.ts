import { useEffect, useState } from 'react'
import type { CommandArguments } from '#core/command-types.ts'
import type { ops } from '#modules/ops/contract.ts'
import type { OpsFlag } from '#modules/ops/data.ts'
import { onTryAgain } from '#live/try-again.ts'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { failureMessage } from '#src/backend/backend.ts'
import { useModulesConnection } from '#src/backend/modules/modules-live.tsx'
import { KEPT_MS, useKeyed } from '#src/lib/kept-keys.ts'
import { createLatest } from '#src/lib/latest.ts'
import { useSteady } from '#src/lib/use-steady.ts'
import { isTransient } from '#src/records/record-errors.ts'
import { type GrowthWindow, loadOpsData, opsClient, type OpsData } from './ops-data.ts'

type InputOf<Name extends 'setServerOverride' | 'supportAction'> = NonNullable<CommandArguments<typeof ops, Name>[0]>
export type ServerOverridePatch = Omit<InputOf<'setServerOverride'>, 'serverId'>
export type SupportActionInput = InputOf<'supportAction'>

/** Reads the console's data, and writes what operators change: each write is told, and followed by a fresh load. */
export function useOpsConsoleData(onTogglePalette: () => void) {
  const { client } = useModulesConnection()
  const [data, setData] = useState<OpsData>()
  const [growthWindow, setGrowthWindow] = useState<GrowthWindow>(7)
  const [error, setError] = useState<string>()
  const [loading, setLoading] = useState(true)
  const [beginLoad] = useState(createLatest)
  const [calls] = useState(() => opsClient(client))
  const keyed = useKeyed(KEPT_MS)

  const load = async (windowDays = growthWindow) => {
    const isNewest = beginLoad()
    setLoading(true)
    setError(undefined)
    try {
      const next = await loadOpsData(calls, windowDays)
      if (isNewest()) setData(next)
    } catch (failure) {
      if (!isNewest()) return
      setError(failureMessage(failure, 'Unable to load operator telemetry.'))
      if (data) setGrowthWindow(data.telemetry.growth.windowDays) // the figures on show are still those
    } finally {
      if (isNewest()) setLoading(false)
    }
  }
  // A write that ends later reloads with the window of then.
  const { loadAll, loadAfterFailure, togglePalette } = useSteady({
    loadAll: load,
    loadAfterFailure: () => void (error !== undefined && load()),
    togglePalette: onTogglePalette,
  })

  const write = async (command: () => Promise<string>, fallback: string): Promise<void> => {
    try {
      defaultToaster.success(await command())
    } catch (failure) {
      defaultToaster.error(failureMessage(failure, fallback))
      if (!isTransient(failure)) return
    }
    await loadAll() // also without the backend's answer: it may have been done
  }

  useEffect(() => void loadAll(), [loadAll])
  useEffect(() => onTryAgain(loadAfterFailure), [loadAfterFailure])
  useEffect(() => {
    const onKeyDown = (event: KeyboardEvent) => {
      if (!(event.ctrlKey || event.metaKey) || event.key.toLowerCase() !== 'k') return
      event.preventDefault()
      togglePalette()
    }
    window.addEventListener('keydown', onKeyDown)
    return () => window.removeEventListener('keydown', onKeyDown)
  }, [togglePalette])

  return {
    data,
    error,
    loading,
    growthWindow,
    loadAll,
    handleChangeGrowthWindow: (days: GrowthWindow) => {
      setGrowthWindow(days)
      void loadAll(days)
    },
    handleSetFlag: (key: string, value: OpsFlag['value'], reason?: string) =>
      write(async () => {
        await calls.setFlag({ key, value, reason: reason?.trim() || `Updated ${key} to ${value} via ops console` })
        return `Updated ${key} to ${value}`
      }, `Failed to update ${key}`),
    handleResolveError: (id: string, resolved: boolean) =>
      write(async () => {
        await calls.resolveError({ id, resolved })
        return resolved ? 'Marked error resolved' : 'Reopened error'
      }, 'Failed to update error state'),
    handleSetServerOverride: (serverId: string, patch: ServerOverridePatch) =>
      write(async () => {
        const reason = patch.reason?.trim() || 'Updated server override via ops console'
        await calls.setServerOverride({ serverId, ...patch, reason })
        return 'Updated server override'
      }, 'Failed to update server override'),
    handleSupportAction: (input: SupportActionInput) =>
      write(async () => {
        const act = (requestId: string) => calls.supportAction({ ...input, requestId })
        return (await keyed(input.targetId, act, { sent: input })).summary
      }, 'Support action failed'),
  }
}

export type OpsConsoleData = ReturnType<typeof useOpsConsoleData>
