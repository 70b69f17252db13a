import { useMemo } from 'react'
import { defaultModelId } from '#modules/model/default-model.ts'
import { modelRecords } from '#modules/model/records.ts'
import { EVERYWHERE_PLACE } from '#modules/project/place.ts'
import { useRecordsView } from '#src/records/records-binding.tsx'
import { makerOf } from './makers/model-makers.ts'
import { prettyModelName } from './pretty-model-name.ts'

export type ModelName = { readonly name: string; readonly maker: string }

/** Names models by their ids. No id stands for the model that runs where none was chosen. */
export function useModelNames(): (id: string | null | undefined) => ModelName {
  const { data } = useRecordsView(modelRecords, 'list', { placeId: EVERYWHERE_PLACE })
  return useMemo(() => {
    const catalogue = new Map(data?.map(model => [model.id, model]))
    return given => {
      const id = given || defaultModelId
      const known = catalogue.get(id)
      if (known) return { name: known.name, maker: makerOf({ id, provider: known.maker }) }
      const [maker = ''] = id.replace(/^vercel\//, '').split('/', 1)
      return { name: prettyModelName(id), maker }
    }
  }, [data])
}
