import { expect, test } from 'vitest'
import { projectStore, threadBranchName } from './project-code.ts'
import { parseRepositoryKey, repositoryKey } from './repository-key.ts'

test.each([
  ['github:acme/app', { host: 'github', name: 'acme/app' }],
  ['github:acme/app#a:b#c', { host: 'github', name: 'acme/app', via: 'a:b#c' }],
  ['artifacts:project-p1', projectStore('P-1')],
] as const)('%s is the key of its repository', (key, repository) => {
  expect(parseRepositoryKey(key)).toEqual(repository)
  expect(repositoryKey(repository)).toBe(key)
})

test.each(['github:acme', 'github:acme/app#', 'github:acme/..', 'artifacts:a/b', 'gitlab:acme/app', ''])(
  '%j names no repository',
  key => expect(parseRepositoryKey(key)).toBeUndefined(),
)

test.each([
  ['Th_1-aB', 'thread/th1ab'],
  ['—', 'thread/'],
  ['x'.repeat(40), `thread/${'x'.repeat(24)}`],
])('the thread %s works on %s', (id, branch) => expect(threadBranchName(id)).toBe(branch))
