import { expect, test } from 'vitest'
import { redactHeaders, redactObject, redactText, redactUrl } from './redaction.ts'

const M = '[REDACTED]'
/** Put together here, so that no scanner takes this file for a leak. */
const token = (prefix: string, length: number, letter = 'a') => prefix + letter.repeat(length)
const jwt = `${token('eyJ', 20)}.${token('eyJ', 20)}.${token('', 20)}`
const pem = (label: string) => `-----BEGIN ${label}-----\nMIIB\n-----END ${label}-----`

test.each([
  '',
  'Nothing secret here: author=Ann, tokenizer=fast',
  'Bearer short',
  pem('PUBLIC KEY'),
  pem('PGP PUBLIC KEY BLOCK'),
  token('AKIA', 17, 'A'),
])('%j stays', text => expect(redactText(text)).toBe(text))

test.each([
  [token('sk-ant-api03-', 12)],
  [token('sk-proj-', 20)],
  [token('rk_live_', 16)],
  [token('whsec_', 16)],
  [token('github_pat_', 20)],
  [token('ghs_', 20)],
  [token('lin_api_', 20)],
  [token('vercel_', 20)],
  [token('cfut_', 20)],
  [`${token('v1.0-', 20)}-${token('', 20)}`],
  [token('ASIA', 16, 'A')],
  [token('xoxb-', 10)],
  [token('AIza', 35)],
  [token('npm_', 24)],
  [jwt],
  [pem('PRIVATE KEY')],
  [pem('ENCRYPTED PRIVATE KEY')],
  [pem('PGP PRIVATE KEY BLOCK')],
  ['ann.lee+work@mail.example.com'],
])('%j is masked', secret => expect(redactText(`a ${secret}\nb`)).toBe(`a ${M}\nb`))

test('a key that is a step of an address is masked', () => {
  const address = (key: string) => `https://klipy.test/api/v1/${key}/gifs/search?q=cat`
  expect(redactText(address(token('', 64)))).toBe(address(M))
})

test.each([
  [`Authorization: bearer ${token('', 20)}`, `Authorization: bearer ${M}`],
  [
    'see https://ann:pw@Host.test:443/a?token=t&page=2&b#state=s, then',
    `see https://${M}@host.test/a?token=${M}&page=2&b#state=${M} then`,
  ],
  // A secret masked before the address is looked at must not hide the ones behind it.
  [`https://host.test/?a=${jwt}&code=1`, `https://host.test/?a=${M}&code=${M}`],
  [`back%3Dhttps%3A%2F%2Fhost.test%2F%3Fx%3D${token('sk-proj-', 20)}`, `back%3Dhttps%3A%2F%2Fhost.test%2F%3Fx%3D${M}`],
  ['/a?code=1', '/a?code=1'],
])('in %j only the secret parts are masked', (text, masked) => expect(redactText(text)).toBe(masked))

test('known values are masked, the longest first, also as they stand in an address', () => {
  expect(redactText('abc abcd abcde a&cd a%26cd', ['abc', 'abcd', 'abcde', 'a&cd'])).toBe(`abc ${M} ${M} ${M} ${M}`)
  expect(redactText('a@b.test', { redactEmails: false })).toBe('a@b.test')
})

test.each([
  ['/cb?to%6Ben=1&x=token#top', `/cb?to%6Ben=${M}&x=token#top`],
  ['?%zz=1&apiKey=2', `?%zz=1&apiKey=${M}`],
  ['app://app/#/a?b=1', 'app://app/#/a?b=1'],
])('the address %j becomes %j', (url, masked) => expect(redactUrl(url)).toBe(masked))

test('a value loses its secrets at every depth', () => {
  const shared = ['x']
  const value = { apiKey: 1, nested: { clientSecret: 'c', note: jwt, author: 'Ann' }, shared, again: shared, self: {} }
  value.self = value
  expect(redactObject(value)).toEqual({
    apiKey: M,
    nested: { clientSecret: M, note: M, author: 'Ann' },
    shared: ['x'],
    again: M,
    self: M,
  })

  let deep: unknown = 'end'
  for (let level = 0; level < 40; level++) deep = [deep]
  expect(JSON.stringify(redactObject(deep))).toBe(`${'['.repeat(33)}"${M}"${']'.repeat(33)}`)
})

test('headers that carry a sign-in are masked', () => {
  const headers = { 'Set-Cookie': 'a', 'X-Api-Key': 'b', 'Proxy-Authorization': 'c', Accept: 'text/html' }
  const masked = { 'Set-Cookie': M, 'X-Api-Key': M, 'Proxy-Authorization': M, Accept: 'text/html' }
  expect(redactHeaders(headers)).toEqual(masked)
  expect(redactHeaders(new Headers({ cookie: 'a', accept: jwt }))).toEqual({ cookie: M, accept: M })
})
