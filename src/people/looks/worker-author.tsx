import { createContext, use, useCallback } from 'react'
import { MwIcon } from '#design/icons/icon.tsx'
import { ProviderMark } from '#src/models/makers/provider-mark.tsx'
import { type ModelName, useModelNames } from '#src/models/use-model-names.ts'
import type { AvatarMember, ProjectWorker } from '../avatars/avatar-member.ts'

/** Which members of a place are workers, and on which model. */
export const WorkersContext = createContext<
  ReadonlyMap<string, { readonly worker: ProjectWorker; readonly model?: string }>
>(new Map())

/** Writes under the name of its model. `setup` helps to make a bot. */
export type WorkerAuthor = ProjectWorker | 'setup'

/** What a reply tells about who wrote it. */
export type WorkerReply = {
  readonly helper?: WorkerAuthor
  readonly model?: string
  readonly routing?: { readonly model?: string }
}

type Extra = Partial<AvatarMember> & { readonly model?: string }

const texts = {
  coordinator: { name: 'Project', place: 'in this project' },
  thread: { name: 'Thread', place: 'in this thread' },
  setup: { name: 'Bot setup', place: 'setting up a bot' },
} as const satisfies Record<WorkerAuthor, unknown>

export function workerAuthor(
  model: ModelName | undefined,
  worker: WorkerAuthor,
  extra?: Partial<AvatarMember>,
  ownName?: string,
): AvatarMember {
  const name = model?.name ?? ownName ?? texts[worker].name
  return {
    name,
    bot: true,
    ...(worker !== 'setup' && { worker }),
    icon: model ? <ProviderMark provider={model.maker} /> : worker === 'setup' ? <MwIcon name="bot" /> : undefined,
    spoken: `${name}, ${texts[worker].place}`,
    ...extra,
  }
}

/** Tells the authors that are workers from people and bots, for which it answers nothing. */
export function useWorkerAuthor(name?: string) {
  const workers = use(WorkersContext)
  const nameOf = useModelNames()
  return useCallback(
    (authorId: string, reply?: WorkerReply, extra: Extra = {}): AvatarMember | undefined => {
      const known = workers.get(authorId)
      const { model: extraModel, ...look } = extra
      const worker = reply?.helper ?? extra.worker ?? known?.worker
      if (!worker) return undefined
      const model = reply ? (reply.routing?.model ?? reply.model) : (extraModel ?? known?.model)
      return workerAuthor(model ? nameOf(model) : undefined, worker, look, name)
    },
    [workers, nameOf, name],
  )
}
