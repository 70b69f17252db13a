import { expect, test } from 'vitest'
import { readAppLink } from './app-link.ts'

test.each([
  ['quorvex://settings/voice', { to: 'settings', page: 'voice' }],
  ['quorvex://settings', { to: 'settings', page: 'profile' }],
  ['quorvex://channels/abc/def/', { to: 'path', path: '/channels/abc/def' }],
  ['quorvex://invite/XYZ?ref=1', { to: 'path', path: '/invite/XYZ?ref=1' }],
  ['quorvex://', { to: 'path', path: '/' }],
  ['quorvex://signed-in?token=a%2Bb&app=c', { to: 'sign-in', token: 'a+b', state: 'c' }],
  ['quorvex://signed-in', { to: 'sign-in', token: '', state: '' }],
  ['quorvex://github-connected?done', { to: 'window' }],
  ['https://settings/voice', undefined],
  ['quorvex', undefined],
])('%s', (text, link) => {
  expect(readAppLink(text)).toEqual(link)
})
