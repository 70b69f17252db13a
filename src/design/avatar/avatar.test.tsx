import '#design/sheets.css'
import { expect, test } from 'vitest'
import { render } from '#src/lib/testing/render.tsx'
import { checkExamples } from '../testing/check-examples.tsx'
import * as avatarExamples from './avatar.examples.tsx'
import { Avatar, MwAvatarFallback, MwAvatarGroup } from './avatar.tsx'

test('everybody can use them in each of their states', () => checkExamples(avatarExamples))

test('a group makes its avatars small, unless they say how large they are', () => {
  const { host } = render(
    <>
      <Avatar />
      <MwAvatarGroup>
        <Avatar />
        <Avatar size="large" />
      </MwAvatarGroup>
    </>,
  )
  const widths = Array.from(host.querySelectorAll('[data-slot=avatar]'), avatar => avatar.clientWidth)
  expect(widths).toEqual([40, 24, 64])
})

test.each([
  { present: true, label: 'Online' },
  { present: 'idle', label: 'Idle' },
  { present: 'busy', label: 'Do not disturb' },
  { present: false, label: '' },
] as const)('presence is read out: $label', ({ present, label }) => {
  const { host } = render(<Avatar present={present} />)
  expect(host.textContent).toBe(label)
})

test('the text of a filling avatar grows with its box', () => {
  const { host } = render(
    <div style={{ width: 200, height: 200 }}>
      <Avatar size="fill">
        <MwAvatarFallback>ML</MwAvatarFallback>
      </Avatar>
    </div>,
  )
  const text = host.querySelector('[data-slot=avatar-fallback]')
  expect(text && getComputedStyle(text).fontSize).toBe('80px')
})
