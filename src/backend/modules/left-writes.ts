import { useEffect } from 'react'
import { isRecord } from '#core/json-schema.ts'
import type { RecordsSpec } from '#core/records-spec.ts'
import { persistence } from '#src/backend/backend.ts'
import { useRecordsCache } from '#src/records/records-binding.tsx'

const modules = import.meta.glob<Readonly<Record<string, unknown>>>('../../../modules/*/records.ts')

/** Opens the queues in which earlier pages have left something: else it would wait until a screen needs the module. */
export function LeftWrites(): null {
  const records = useRecordsCache()
  useEffect(() => {
    const open = async (name: string) => {
      const folder = name.replaceAll(/[A-Z]/g, letter => `-${letter.toLowerCase()}`)
      const module = await modules[`../../../modules/${folder}/records.ts`]?.()
      for (const spec of Object.values(module ?? {}).filter(isSpec)) records.recordsOf(spec)
    }
    persistence
      .offlineNamespaces()
      .then(names => Promise.all(names.map(open)))
      .catch((error: unknown) => console.error('live: stored writes wait for their screens', error))
  }, [records])
  return null
}

const isSpec = (value: unknown): value is RecordsSpec => isRecord(value) && 'contract' in value && 'spec' in value
