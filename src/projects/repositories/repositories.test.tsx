import '#design/sheets.css'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { checkExamples } from '#design/testing/check-examples.tsx'
import { sampleThread } from '#modules/testing/sample-rows.ts'
import { renderWith } from '#src/backend/modules/testing/render-with.tsx'
import { render } from '#src/lib/testing/render.tsx'
import { fakeBackend, lateAnswer } from '#src/records/testing/fake-backend.ts'
import { linkMirror, linkRepository, type MirrorCommands } from './link-repository.ts'
import { trackPendingRepositoryLink, usePendingRepositoryLink } from './pending-repository-links.ts'
import * as repositoryExamples from './repositories.examples.tsx'
import { RepositoryList } from './repository-list.tsx'
import { useMirrorStatus } from './use-mirror-status.tsx'
import { useMirrorRelink } from './use-mirror-relink.ts'
import { useProjectEnvironment } from './use-project-environment.ts'
import type { RepositoryMirror } from './use-repository-mirror.ts'

async function press(name: string) {
  const button = page.getByRole('button', { name })
  await expect.element(button).toBeVisible()
  button.element().focus()
  await userEvent.keyboard('{Enter}')
}

test('a repository is unlinked once; a failure is told, and the question stays', async () => {
  const { answer, reject } = lateAnswer()
  const onRemove = vi.fn(async () => {
    await answer()
  })
  render(
    <RepositoryList canEdit linked="tide/app" others={['Tide/App', 'tide/web']} ownCode={false} onRemove={onRemove} />,
  )
  expect(page.getByRole('list', { name: 'Additional repositories' }).element().children).toHaveLength(1)
  await press('Unlink…')
  await press('Unlink repository')
  await expect.element(page.getByRole('button', { name: 'Unlinking…' })).toBeDisabled()
  reject(new Error('No'))
  await expect.element(page.getByRole('alert')).toHaveTextContent('No')
  await expect.element(page.getByRole('button', { name: 'Unlink repository' })).toBeEnabled()
  expect(onRemove.mock.calls).toEqual([['tide/app']])
})

test('the question whether to unlink keeps to the repository that it was asked about', async () => {
  const onRemove = vi.fn(async () => {})
  const list = (linked: string, other: string) => (
    <RepositoryList canEdit linked={linked} others={[other]} ownCode={false} onRemove={onRemove} />
  )
  const { rerender } = render(list('tide/app', 'tide/web'))
  await press('Unlink…')
  rerender(list('tide/web', 'tide/app'))
  await expect.element(page.getByText('Unlink tide/app?')).toBeVisible()
  await press('Unlink repository')
  expect(onRemove.mock.calls).toEqual([['tide/app']])
})

test('a mark stays beside its words where they take several lines', () => {
  const { host } = render(
    <div style={{ width: 320 }}>
      <RepositoryList canEdit={false} linked="tide/app" others={[]} ownCode={false} onRemove={async () => {}} />
    </div>,
  )
  const [mark, words] = ['svg', 'span'].map(tag =>
    host.querySelector(`[data-repository-status] ${tag}`)?.getBoundingClientRect(),
  )
  expect(mark?.bottom).toBeGreaterThan(words?.top ?? Infinity)
  expect(words?.height, 'several lines').toBeGreaterThan(30)
})

const refusal = (code: string, message?: string) => Object.assign(new Error(message), { code, requestId: 'r' })
const command = (error?: Error) =>
  vi.fn(() => ({ result: Promise.resolve(error ? { ok: false, error } : { ok: true, value: {} }) })) as never

test.each([
  ['FORBIDDEN', 'Not allowed', /^You can't link a repository to this project\. A server owner/],
  ['INTERNAL', 'stack', /^Couldn’t link the repository\. Try again\.$/],
  ['TOO_BIG', 'It is too big.', /^It is too big\.$/],
])('a mirror refused with %s "%s" says why in words for people', async (code, message, text) => {
  const commands: Pick<MirrorCommands, 'link' | 'sync'> = {
    link: command(refusal(code, message)),
    sync: command(),
  }
  await expect(linkMirror(commands, 'p1', { name: 'tide/app' })).rejects.toThrow(text)
  expect(commands.sync).not.toHaveBeenCalled()
})

test('what is linked already counts as linked', async () => {
  await linkRepository({ attach: command(refusal('ALREADY_ATTACHED')) }, 'p1', { name: 'tide/app' })
  await expect(linkRepository({ attach: command(refusal('X')) }, 'p1', { name: 'tide/app' })).rejects.toThrow(
    'The repository wasn’t linked. Try again.',
  )
})

test('a project shows which repository it is getting until that has ended, however it did', async () => {
  const Linking = () => <p>Linking: {usePendingRepositoryLink('p1') ?? 'none'}</p>
  render(<Linking />)
  const { answer, reject } = lateAnswer()
  const linked = trackPendingRepositoryLink('p1', 'tide/app', answer)
  await expect.element(page.getByText('Linking: tide/app')).toBeVisible()
  reject(new Error('No'))
  await expect(linked).rejects.toThrow('No')
  await expect.element(page.getByText('Linking: none')).toBeVisible()
})

test('a project knows its repositories, and that it has code of its own', async () => {
  const at = '2026-05-03T08:00:00.000Z'
  const bound = (thingId: string) => ({ kind: 'repository', thingId, placeId: 'p1', attachedBy: 'u1', attachedAt: at })
  const backend = fakeBackend({
    'binding.list': () => ['github:tide/app#s1', 'artifacts:project-p1', 'elsewhere'].map(bound),
    'binding.resolve': () => null,
    'environment.list': () => [],
  })
  const Shown = () => {
    const { ready, ownCode, repositories } = useProjectEnvironment('p1')
    return <p>{JSON.stringify([ready, ownCode, repositories.map(({ name, via }) => [name, via])])}</p>
  }
  renderWith(backend, <Shown />)
  await expect.element(page.getByText('[true,true,[["tide/app","s1"]]]')).toBeVisible()
})

test('a mirrored repository that was taken off the list is linked again, three times at most', async () => {
  const link = vi.fn(async () => {
    throw new Error('No')
  })
  const Relinking = ({ linked }: { readonly linked: readonly string[] }) => {
    useMirrorRelink({ linked, mirrored: 'tide/app', canManage: true, link })
    return null
  }
  const { rerender } = render(<Relinking linked={['Tide/App']} />)
  expect(link).not.toHaveBeenCalled()
  for (let time = 0; time < 5; time += 1) {
    rerender(<Relinking linked={[]} />)
    await new Promise(resolve => setTimeout(resolve))
  }
  expect(link).toHaveBeenCalledTimes(3)
})

test('the thread that joins two sides is started once, also when only the mirror didn’t hear of it', async () => {
  const start = vi.fn((_input: Record<string, unknown>) => sampleThread('t1'))
  const working = vi.fn(async () => {}).mockRejectedValueOnce(new Error('Not noted.'))
  const branches = [{ name: 'main', state: 'paused', pause: { reason: 'bothChanged' } }]
  const mirror = { record: { state: 'on', branches }, bringIn: async () => 'from-github/main', working }
  const options = {
    mirror: mirror as unknown as RepositoryMirror,
    repository: 'tide/app',
    projectId: 'p1',
    canEdit: true,
    branchName: String,
    openThread: () => {},
    relink: () => {},
  }
  const Rows = () =>
    useMirrorStatus(options).view?.rows.map(({ id, actions, error }) => (
      <p key={id}>
        {actions} {error}
      </p>
    ))
  renderWith(fakeBackend({ 'thread.start': start }), <Rows />)
  await press('Bring GitHub’s changes')
  await expect.element(page.getByText('Not noted.')).toBeVisible()
  await press('Bring GitHub’s changes')
  await expect.poll(() => working.mock.calls.length).toBe(2)
  const [first, second] = start.mock.calls.map(([{ requestId }]) => requestId)
  expect(second).toBe(first)
})

test('everybody can use them in each of their states', () => checkExamples(repositoryExamples))
