import { expect, it } from 'vitest'
import { backendAddress, backendUrl, connect, signOut } from './backend.ts'

it('knows the backend’s address once the page is connected', async () => {
  expect(backendAddress('/i/code')).toBe('/i/code')
  const done = async () => {}
  const refuse = async () => false
  connect('http://127.0.0.1:9/', {
    signedIn: refuse,
    signIn: done,
    signInWith: done,
    sendResetCode: done,
    resetWithEmailCode: done,
    guest: done,
    signOut: done,
  })
  for (const path of ['/i/code', '', 'https://example.com/a']) expect(backendAddress(path)).toBe(backendUrl(path))
  expect(backendAddress('/i/code')).toBe('http://127.0.0.1:9/i/code')
  expect(backendAddress('/i/code', 'http://localhost')).toBe('http://localhost/i/code')
  await signOut()
})
