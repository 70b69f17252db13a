import { expect, test } from 'vitest'
import { linearWebhookUrl, syncChoice, uniqueRepos } from './sync-rules.ts'

test('names that differ in case are one repository', () =>
  expect(uniqueRepos([' a/web ', 'A/Web', '', 'a/api'])).toEqual(['a/web', 'a/api']))

test('a synced repository takes the place of the only one that is linked', () =>
  expect(syncChoice(['a/web'], { enabled: true, repo: 'a/old' }).repositories).toEqual(['a/old']))

test.each([
  ['none is synced', undefined, ['a/web', 'a/api'], undefined, 'a/web'],
  ['one is, in other letters', { enabled: true, repo: 'A/API' }, ['a/web', 'a/api'], 'a/api', 'a/api'],
  ['one that was unlinked is', { enabled: true, repo: 'a/old' }, ['a/web', 'a/api', 'a/old'], 'a/old', 'a/old'],
  ['it was turned off', { enabled: false, repo: 'a/api' }, ['a/web', 'a/api'], undefined, 'a/api'],
])('when %s', (_, github, repositories, synced, preferred) =>
  expect(syncChoice(['a/web', 'a/api'], github)).toEqual({ repositories, synced, preferred }),
)

test('the webhook’s address holds the project', () =>
  expect(linearWebhookUrl('a:b', 'https://example.com//')).toBe(
    'https://example.com/api/linear-events?projectId=a%3Ab',
  ))
