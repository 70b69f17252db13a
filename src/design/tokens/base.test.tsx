import '#design/sheets.css'
import * as stylex from '@stylexjs/stylex'
import { expect, test } from 'vitest'
import { commands, userEvent } from 'vitest/browser'
import { render } from '#src/lib/testing/render.tsx'
import { Button } from '../button/button.tsx'
import { Separator } from '../layout/separator.tsx'
import { MwStatusPillDot } from '../indicators/status-pill.tsx'
import { focusStyles } from '../styles/focus-styles.ts'
import { surfaceStyles } from '../styles/surface-styles.ts'
import { MutedText } from '../type/text.tsx'

const styles = stylex.create({ row: { display: 'flex' } })

test('a hidden part of the kit stays hidden whatever its styles say', () => {
  const { host } = render(
    <>
      <div data-slot="menu-content" hidden {...stylex.props(styles.row)} />
      <div data-slot="collapsible-content" {...stylex.props(styles.row)} />
    </>,
  )
  const [menu, panel] = host.children
  panel?.setAttribute('hidden', 'until-found')
  const shown = [menu, panel].map(element => element && getComputedStyle(element).display)
  expect(shown).toEqual(['none', 'flex'])
})

test('a key shows where the focus is, except in text fields, which say so themselves', async () => {
  const { host } = render(
    <>
      <a href="#there">There</a>
      <input type="checkbox" />
      <input />
      <button {...stylex.props(focusStyles.ring)}>Send</button>
    </>,
  )
  const outlines: string[] = []
  for (const element of host.children) {
    await userEvent.keyboard('{Tab}')
    expect(document.activeElement).toBe(element)
    const { outlineStyle, outlineWidth } = getComputedStyle(element)
    outlines.push(`${outlineStyle} ${outlineWidth}`)
  }
  expect(outlines.map(outline => outline.startsWith('solid'))).toEqual([true, true, false, true])
})

test('a control that a bot works on is outlined, whatever its own styles say', () => {
  const { host } = render(<div data-agent-active="" {...stylex.props(surfaceStyles.item)} />)
  expect(getComputedStyle(host.firstElementChild ?? host).outlineStyle).toBe('solid')
})

test('what only a background shows is still there in the colours of the system', async () => {
  await commands.media({ forcedColors: 'active' })
  const { host } = render(
    <>
      <Button variant="ghost" aria-pressed />
      <Separator />
      <MwStatusPillDot />
    </>,
  )
  const shown = Array.from(
    host.querySelectorAll('button, [role="separator"], [data-tone] > span'),
    element => getComputedStyle(element).backgroundColor,
  )
  await commands.media({ forcedColors: null })
  const white = /255, 255, 255/
  expect(shown.map(color => white.test(color))).toEqual([false, false, false])
})

test('muted words of a chosen line have its colour among those of the system', async () => {
  await commands.media({ forcedColors: 'active' })
  const { host } = render(
    <div data-highlighted="">
      general <MutedText>Tidepool</MutedText>
    </div>,
  )
  const colors = Array.from(host.querySelectorAll('*'), element => getComputedStyle(element).color)
  await commands.media({ forcedColors: null })
  expect(new Set(colors).size).toBe(1)
})

test.each([
  { name: 'at rest', attributes: {}, tint: false },
  { name: 'highlighted', attributes: { 'data-highlighted': '' }, tint: true },
  { name: 'enabled in words', attributes: { 'data-highlighted': '', 'data-disabled': 'false' }, tint: true },
  { name: 'disabled', attributes: { 'data-highlighted': '', 'data-disabled': '' }, tint: false },
])('an item is tinted only where a press does something: $name', ({ attributes, tint }) => {
  const { host } = render(<div {...attributes} {...stylex.props(surfaceStyles.item)} />)
  const { backgroundColor } = getComputedStyle(host.firstElementChild ?? host)
  expect(backgroundColor !== 'rgba(0, 0, 0, 0)').toBe(tint)
})
