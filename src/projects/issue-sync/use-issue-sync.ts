import { useState } from 'react'
import type { CommandInput } from '#core/command-types.ts'
import type { card } from '#modules/card/contract.ts'
import { cardRecords } from '#modules/card/records.ts'
import { failureMessage } from '#src/backend/failure-message.ts'
import { settleCommand } from '#src/backend/modules/settle-command.ts'
import { useBusy } from '#src/forms/use-busy.ts'
import type { RunningCommand } from '#src/records/commands/commands.ts'
import { useRecords, useRecordsView } from '#src/records/records-binding.tsx'

export type Provider = 'github' | 'linear'
type SyncSettings = Omit<CommandInput<typeof card, 'configureSync'>, 'projectId'>

/** The settings of a project's issue sync. One thing is changed at a time. */
export function useIssueSync(projectId: string) {
  const { commands } = useRecords(cardRecords)
  const { status, data: config } = useRecordsView(cardRecords, 'getSync', { projectId })
  const [problem, setProblem] = useState<string>()
  const [imported, setImported] = useState<Partial<Record<Provider, string>>>({})
  const [isBusy, start] = useBusy((task: () => Promise<void>) => task())

  /** Answers the command's answer, or nothing when it failed or another one runs. */
  const run = async <Answer>(issue: () => RunningCommand<Answer>, fallback: string): Promise<Answer | undefined> => {
    let answer: Answer | undefined
    await start(async () => {
      setProblem(undefined)
      try {
        answer = await settleCommand(issue())
      } catch (error) {
        setProblem(failureMessage(error, fallback))
      }
    })
    return answer
  }
  const configure = async (settings: SyncSettings, fallback: string) =>
    (await run(() => commands.configureSync({ projectId, ...settings }, direct), fallback)) !== undefined

  return {
    status,
    config,
    problem,
    isBusy,
    imported,
    saveGitHub: (github: NonNullable<SyncSettings['github']>) =>
      configure({ github }, 'Couldn’t save GitHub sync settings.'),
    saveLinear: (linear: NonNullable<SyncSettings['linear']>) =>
      configure({ linear }, 'Couldn’t save Linear sync settings.'),
    disconnect: (provider: Provider) =>
      configure({ [provider]: null }, `Couldn’t disconnect ${provider === 'github' ? 'GitHub' : 'Linear'} sync.`),
    importIssues: async (provider: Provider) => {
      const issue = () => commands.importExternal({ projectId, provider }, direct)
      const result = await run(issue, 'Couldn’t import issues. Check your sync settings.')
      if (!result) return
      const { created, updated, unchanged } = result
      const summary = `Imported ${created} new, ${updated} updated, ${unchanged} unchanged.`
      setImported(summaries => ({ ...summaries, [provider]: summary }))
    },
    /** Without a key, with the stored one. Fails for the form that asks. */
    listTeams: (apiKey?: string) => settleCommand(commands.listLinearTeams({ projectId, apiKey }, direct)),
  }
}

export type IssueSync = ReturnType<typeof useIssueSync>

const direct = { direct: true }
