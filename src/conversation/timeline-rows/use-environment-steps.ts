import { use, useMemo } from 'react'
import { bindingRecords } from '#modules/binding/records.ts'
import { environmentRecords } from '#modules/environment/records.ts'
import { useRecords } from '#src/records/records-binding.tsx'
import { addEnvironment } from './add-environment.ts'
import { LinkRepositoryContext } from './link-repository-context.ts'

/** What options of a question can do in place of answering it, by the name of their step. */
export type Steps = Readonly<Record<string, () => unknown>>

export function useEnvironmentSteps(placeId: string): Steps {
  const { create } = useRecords(environmentRecords).commands
  const { attach } = useRecords(bindingRecords).commands
  const linkRepository = use(LinkRepositoryContext)
  return useMemo(
    () => ({
      addEnvironment: () => addEnvironment(create, attach, placeId),
      ...(linkRepository && { linkRepository }),
    }),
    [create, attach, placeId, linkRepository],
  )
}
