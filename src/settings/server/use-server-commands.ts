import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { capabilityRecords } from '#modules/capability/records.ts'
import { serverRecords } from '#modules/server/records.ts'
import { serverPlaceId, toastFailure } from '#src/backend/backend.ts'
import { settleCommand } from '#src/backend/modules/settle-command.ts'
import type { ChatNativeServer } from '#src/places/directory/chat-server.ts'
import type { RunningCommand } from '#src/records/commands/commands.ts'
import { useRecords } from '#src/records/records-binding.tsx'
import { otherVisibility, type Visibility } from '../permissions/visibility-change.ts'
import { uploadServerPicture } from './server-picture.ts'

const direct = { direct: true } as const

/** A failure is shown as a notice, and answered with false. */
const isDone = async (running: Pick<RunningCommand, 'result'>) =>
  (await toastFailure(settleCommand(running).then(() => true))) ?? false

/** What the overview of a server changes. */
export function useServerCommands(server: Pick<ChatNativeServer, '_id' | 'name' | 'description' | 'rules'>) {
  const { _id: id } = server
  const text = { ...direct, replaces: server }
  const servers = useRecords(serverRecords).commands
  const { applyPreset } = useRecords(capabilityRecords).commands

  /** The rights that go with the visibility. Until they are there, everybody keeps those of before. */
  async function applyRights(visibility: Visibility) {
    const scopeId = serverPlaceId(id)
    const presets = { public: 'public', private: 'standard' } as const
    const rights = { preset: presets[visibility], previousPreset: presets[otherVisibility(visibility)] }
    const { ok } = await applyPreset({ scopeId, object: scopeId, ...rights }, direct).result
    if (ok) return
    defaultToaster.error({
      title: `The server is ${visibility} now, but its permissions weren't changed.`,
      duration: Infinity,
      action: { label: 'Try again', onAction: () => void applyRights(visibility) },
    })
  }

  return {
    rename: (name: string) => isDone(servers.rename({ id, name }, text)),
    /** Without a file the picture is taken off. */
    setImage: async (which: 'icon' | 'banner', file?: File): Promise<boolean> => {
      const key = file ? await toastFailure(uploadServerPicture(id, file)) : null
      return key !== undefined && isDone(servers.setImage({ id, which, key }, direct))
    },
    setVisibility: async (visibility: Visibility) => {
      if (await isDone(servers.setVisibility({ id, visibility }, direct))) await applyRights(visibility)
    },
    setDescription: (description: string) => isDone(servers.setDescription({ id, description }, text)),
    setRules: (rules: string) => isDone(servers.setRules({ id, rules }, text)),
    askListing: () => void isDone(servers.askListing({ id }, direct)),
    setEmailDomain: (domain: string, on: boolean) => isDone(servers.setEmailDomain({ id, domain, on }, direct)),
    offerOwnership: (to: string) => void isDone(servers.offerOwnership({ id, to }, direct)),
    withdrawOwnership: () => void isDone(servers.withdrawOwnership({ id }, direct)),
  }
}
