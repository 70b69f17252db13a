import type { bindingRecords } from '#modules/binding/records.ts'
import type { Repository } from '#modules/git-host/data.ts'
import { projectStore } from '#modules/git-host/project-code.ts'
import { repositoryKey } from '#modules/git-host/repository-key.ts'
import type { mirrorRecords } from '#modules/mirror/records.ts'
import { errorText } from '#src/lib/error-text.ts'
import type { CommandResult } from '#src/records/commands/commands.ts'
import type { Records } from '#src/records/create-records.ts'
import { directRequest } from '#src/records/commands/direct-request.ts'
import { repositoryLinkProblem } from './repository-link-problem.ts'

export type BindingCommands = Records<typeof bindingRecords.contract, typeof bindingRecords.spec>['commands']
export type MirrorCommands = Records<typeof mirrorRecords.contract, typeof mirrorRecords.spec>['commands']

/** On GitHub. `via` is the server whose connection reaches it. */
export type GitHubRepository = Pick<Repository, 'name' | 'via'>

export const REPOSITORY = 'repository'

/** Lets a project's threads work in a repository. */
export async function linkRepository(
  commands: Pick<BindingCommands, 'attach'>,
  placeId: string,
  repository: GitHubRepository,
): Promise<void> {
  const input = { kind: REPOSITORY, thingId: githubKey(repository), placeId }
  const answer = await commands.attach(input, directRequest('repository.link', placeId)).result
  if (!answer.ok && answer.error.code !== 'ALREADY_ATTACHED') {
    throw new Error('The repository wasn’t linked. Try again.', { cause: answer.error })
  }
}

/** Keeps a project's own code and a repository in step from now on. */
export async function linkMirror(
  commands: Pick<MirrorCommands, 'link' | 'sync'>,
  placeId: string,
  repository: GitHubRepository,
): Promise<void> {
  const input = { placeId, ours: repositoryKey(projectStore(placeId)), theirs: githubKey(repository) }
  const texts = { action: 'link a repository to this project', fallback: 'Couldn’t link the repository. Try again.' }
  await checkMirrorAnswer(commands.link(input, mirrorRequest('link', placeId)), texts)
  // It takes long, and the mirror itself shows how it goes.
  void commands.sync({ placeId }, mirrorRequest('sync', placeId)).result
}

/** The backend copies code before it answers. */
export const mirrorRequest = (command: keyof MirrorCommands, placeId: string) => ({
  ...directRequest(`mirror.${command}`, placeId),
  maxMs: 120_000,
})

type MirrorTexts = { readonly action?: string; readonly fallback: string }

/** The answer of a mirror command, whose refusal is thrown in words for people. */
export async function checkMirrorAnswer<Answer>(
  { result }: { readonly result: Promise<CommandResult<Answer>> },
  { action = 'change this project’s code link', fallback }: MirrorTexts,
): Promise<Answer> {
  const answer = await result
  if (answer.ok) return answer.value
  const refusal = { code: answer.error.code, message: errorText(answer.error, '') }
  throw new Error(repositoryLinkProblem(refusal, action, fallback), { cause: answer.error })
}

export const githubKey = ({ name, via }: GitHubRepository) =>
  repositoryKey({ host: 'github', name, ...(via && { via }) })

type ChoiceSteps = { readonly link: () => Promise<void>; readonly keepInStep: () => Promise<void> }

/** Does what a person chose for a repository. */
export async function applyRepositoryChoice({ link, keepInStep }: ChoiceSteps, choice?: string): Promise<void> {
  await link()
  if (choice === 'mirror') await keepInStep()
}
