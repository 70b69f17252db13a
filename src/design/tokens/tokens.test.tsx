import '#design/sheets.css'
import * as stylex from '@stylexjs/stylex'
import { afterEach, expect, test } from 'vitest'
import { cdp, commands } from 'vitest/browser'
import { render } from '#src/lib/testing/render.tsx'
import * as componentTokens from './component-tokens.stylex.ts'
import { buttonColorTokens } from './component-tokens.stylex.ts'
import { readDurationVar } from './read-duration-var.ts'
import { compactDimensionTheme, tintScopeTheme, toneThemes } from './themes.ts'
import * as tokens from './tokens.stylex.ts'
import { colorTokens, dimensionTokens, motionTokens } from './tokens.stylex.ts'

const root = document.documentElement

afterEach(async () => {
  root.className = ''
  await commands.media({ colorScheme: null, reducedMotion: null, contrast: null })
  await cdp().send('Emulation.setTouchEmulationEnabled', { enabled: false })
})

const styles = stylex.create({
  box: { backgroundColor: colorTokens.backgroundContent, height: dimensionTokens.heightHitArea },
  data: { '--mw-tint-color': 'red' },
  tint: { backgroundColor: colorTokens.backgroundTintDataRest },
  tall: { height: dimensionTokens.heightMedium },
  primary: { color: buttonColorTokens.textOnPrimary },
  moving: { transitionDuration: motionTokens.durationStandard, animationDuration: motionTokens.durationSpin },
})
const looks = (element: Element | null) => getComputedStyle(element ?? root)
const show = ({ className }: { readonly className?: string }) =>
  render(<div className={className} />).host.firstElementChild

test('every role reads a token of the sheet', () => {
  const groups = Object.entries({ ...tokens, ...componentTokens })
  const roles = groups.flatMap(([group, members]) =>
    Object.entries(members).map(([role, text]) => [`${group}.${role}`, /--\w+/.exec(String(text))?.[0] ?? ''] as const),
  )
  const empty = roles.filter(([role, name]) => !role.endsWith('__') && !looks(root).getPropertyValue(name))
  // Only elements with data have a tint.
  expect(empty.map(([role]) => role)).toEqual([
    'colorTokens.backgroundTintDataFaint',
    'colorTokens.backgroundTintDataRest',
    'colorTokens.backgroundTintDataStrong',
  ])
})

test('colours follow the system, or the class of the root', async () => {
  const box = show(stylex.props(styles.box))
  await commands.media({ colorScheme: 'light' })
  const light = looks(box).backgroundColor
  await commands.media({ colorScheme: 'dark' })
  const dark = looks(box).backgroundColor
  expect(dark).not.toBe(light)
  root.className = 'light'
  expect(looks(box).backgroundColor).toBe(light)
})

test('a finger gets a larger target', async () => {
  const box = show(stylex.props(styles.box))
  expect(looks(box).height).toBe('24px')
  await cdp().send('Emulation.setTouchEmulationEnabled', { enabled: true })
  await expect.poll(() => looks(box).height).toBe('44px')
})

test('with less motion only what says that something is under way keeps its pace', async () => {
  const element = show(stylex.props(styles.moving))
  expect(looks(element).transitionDuration).toBe('0.22s')
  await commands.media({ reducedMotion: 'reduce' })
  expect(parseFloat(looks(element).transitionDuration)).toBeLessThan(0.001)
  expect(looks(element).animationDuration).toBe('0.8s')
})

test.each([
  [motionTokens.durationWaitDelay, 200],
  [motionTokens.durationWaitMinimum, 500],
  [motionTokens.durationStandard, 0],
  ['var(--undeclared, 3s)', 0],
  ['3s', 0],
])('reads the duration of %s as %i ms', (role, duration) => {
  expect(readDurationVar(root, role)).toBe(duration)
})

test('a theme changes the roles of its group inside its element only', () => {
  const { host } = render(
    <div {...stylex.props(toneThemes.warning, compactDimensionTheme)}>
      <p {...stylex.props(styles.primary, styles.tall)} />
      <div {...stylex.props(toneThemes.success)}>
        <p {...stylex.props(styles.primary, styles.tall)} />
      </div>
    </div>,
  )
  const [inside, deeper] = host.querySelectorAll('p')
  const colorOf = (role: string) => {
    root.style.color = role
    const { color } = looks(root)
    root.style.color = ''
    return color
  }
  expect(looks(inside ?? null).color).toBe(colorOf(colorTokens.textWarning))
  expect(looks(deeper ?? null).color).toBe(colorOf(colorTokens.textSuccess))
  expect(looks(show(stylex.props(styles.primary))).color).not.toBe(looks(inside ?? null).color)
  expect([looks(inside ?? null).height, looks(show(stylex.props(styles.tall))).height]).toEqual(['28px', '32px'])
})

test('what has a tint of its own shows it', () => {
  const { backgroundColor } = looks(show(stylex.props(styles.data, tintScopeTheme, styles.tint)))
  expect(backgroundColor).toMatch(/\/ 0\.16\)$/)
})

const semantic = (name: string) => `var(--mw-semantic-color-${name})`

/** How far the text stands out from what lies below it, the lowest first. */
function contrast(text: string, ...below: readonly string[]): number {
  const pixel = new OffscreenCanvas(1, 1).getContext('2d', { willReadFrequently: true })
  const { host } = render(<i />)
  const luminanceOf = (layers: readonly string[]) => {
    for (const layer of layers) {
      host.style.color = semantic(layer)
      if (pixel) pixel.fillStyle = looks(host).color
      pixel?.fillRect(0, 0, 1, 1)
    }
    const [red = 0, green = 0, blue = 0] = Array.from(pixel?.getImageData(0, 0, 1, 1).data ?? [], value =>
      value / 255 <= 0.04045 ? value / 255 / 12.92 : ((value / 255 + 0.055) / 1.055) ** 2.4,
    )
    return 0.2126 * red + 0.7152 * green + 0.0722 * blue
  }
  const [dark = 0, light = 0] = [luminanceOf(below), luminanceOf([...below, text])].toSorted((a, b) => a - b)
  return (light + 0.05) / (dark + 0.05)
}

test.each([
  { name: 'a comment in code', text: 'text-code-comment', below: ['background-muted'] },
  {
    name: 'a selected row of the sidebar',
    text: 'text-accent',
    below: ['background-sidebar', 'background-neutral-tint-rest'],
  },
  ...['background-page', 'background-canvas', 'background-raised'].map(ground => ({
    name: `a destructive button under the pointer on ${ground}`,
    text: 'text-destructive-on-scrim',
    below: [ground, 'background-destructive-tint-hover'],
  })),
])('$name can be read', ({ text, below }) => {
  for (const theme of ['light', 'dark']) {
    root.className = theme
    expect(contrast(text, ...below), theme).toBeGreaterThanOrEqual(4.5)
  }
})
