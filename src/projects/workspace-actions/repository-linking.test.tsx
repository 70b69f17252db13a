import '#design/sheets.css'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import type { Mirror } from '#modules/mirror/data.ts'
import { render } from '#src/lib/testing/render.tsx'
import type { GitHubConnectionSnapshot } from '../repository-picker/github-connection.ts'
import { RepositoryLinking } from './repository-linking.tsx'
import type { ProjectCode } from './use-project-code.ts'

const repositories = ['owner/web', 'owner/api'].map((fullName, id) => ({ id, fullName, private: false, page: 1 }))
const snapshot: GitHubConnectionSnapshot = {
  phase: 'ready',
  repositories,
  error: '',
  organization: 'owner',
  generation: 'owner:2',
}
const github = {
  getSnapshot: () => snapshot,
  subscribe: () => () => {},
  refresh: async () => {},
  connect: async () => undefined,
}
const record = { placeId: 'p1', state: 'on' } as Mirror

/** Picks a repository; answers what was done, step by step. */
async function pick(name: string, mode: 'link' | 'add', own: Partial<ProjectCode> = {}, ownCode = false) {
  const steps: unknown[][] = []
  const step = (what: string) => vi.fn(async (...input: unknown[]) => void steps.push([what, ...input]))
  const code = {
    links: { ready: true, ownCode, link: step('link') },
    mirror: {
      record,
      sync: step('sync'),
      unlink: step('unlink'),
      link: step('keepInStep'),
      hasCode: async () => false,
    },
    others: [],
    ...own,
  } as unknown as ProjectCode
  render(<RepositoryLinking code={code} serverId="s1" github={github} mode={mode} onClose={() => {}} />)
  await userEvent.click(page.getByRole('button', { name: new RegExp(name) }))
  return { steps, confirm: (button: string | RegExp) => userEvent.click(page.getByRole('button', { name: button })) }
}
const linked = (fullName: string) => ({ linked: { fullName, current: true } })

test('the first repository of a project without code is kept in step with it', async () => {
  const { steps, confirm } = await pick('api', 'link')
  await confirm('Link repository')
  await expect
    .poll(() => steps)
    .toEqual([
      ['link', 'owner/api', undefined],
      ['keepInStep', { name: 'owner/api', via: 's1' }],
    ])
})

test('another repository takes the place of the linked one, or comes beside it', async () => {
  const replaced = await pick('api', 'link', linked('owner/web'), true)
  await replaced.confirm('Replace linked repository')
  await expect.poll(() => replaced.steps).toEqual([['link', 'owner/api', 'owner/web']])
})

test('a linked repository can be kept in step with the project’s code, also later', async () => {
  const { steps, confirm } = await pick('web', 'link', linked('owner/web'))
  await userEvent.click(page.getByRole('radio', { name: /in step/ }))
  await confirm('Replace linked repository')
  await expect
    .poll(() => steps)
    .toEqual([
      ['link', 'owner/web', 'owner/web'],
      ['keepInStep', { name: 'owner/web', via: 's1' }],
    ])
})

test('the repository that is kept in step is copied anew, and never replaced without a question', async () => {
  const mirrored = { ...linked('owner/web'), mirrored: 'owner/web' }
  const { steps, confirm } = await pick('api', 'link', mirrored)
  await confirm('Replace linked repository')
  await confirm('Change to api')
  await expect.poll(() => steps).toEqual([['unlink'], ['link', 'owner/api', 'owner/web']])
})
