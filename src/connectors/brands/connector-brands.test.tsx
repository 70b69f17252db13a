import { expect, test } from 'vitest'
import { checkExamples } from '#design/testing/check-examples.tsx'
import { brandForUrl, connectorBrandStyle } from './connector-brands.ts'
import * as iconExamples from './connector-icon.examples.tsx'

test('everybody can see them', () => checkExamples(iconExamples))

test.each([
  ['https://linear.app', 'linear'],
  ['https://MCP.Linear.app:8443/sse', 'linear'],
  ['https://notlinear.app', undefined],
  ['https://linear.app.example.com', undefined],
  ['linear.app', undefined],
])('%s belongs to %s', (url, key) => expect(brandForUrl(url)?.key).toBe(key))

test('a service without a colour leaves the colours around it', () => {
  expect(connectorBrandStyle('https://github.com')).toEqual({})
  expect(connectorBrandStyle('https://neon.tech')).toMatchObject({
    '--mw-tint-color': '#00E599',
    '--brand-on': '#0C0D0D',
  })
})
