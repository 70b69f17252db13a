import '#design/sheets.css'
import { expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { checkExamples } from '#design/testing/check-examples.tsx'
import { render } from '#src/lib/testing/render.tsx'
import * as avatarsExamples from './avatars.examples.tsx'
import { botAvatarSeeds, setBotAvatarSeeds } from './bot-avatar-seeds.ts'
import { botAvatarTraits, hashOf } from './bot-avatar-shapes.tsx'
import { BotAvatar } from './bot-avatar.tsx'
import { MemberAvatar } from './member-avatar.tsx'

test('everybody can use them in each of their states', () => checkExamples(avatarsExamples))

test.each([
  ['welcome', 669089267, { tones: ['oklch(0.78 0.15 330)', 'oklch(0.64 0.15 330)'], count: 5, pattern: 3 }],
  ['', 2166136261, { tones: ['oklch(0.78 0.15 200)', 'oklch(0.64 0.15 200)'], count: 4, pattern: 3 }],
  ['a', 3826002220, { tones: ['oklch(0.78 0.15 20)'], count: 5, pattern: 2 }],
])('the face of "%s" is always the same', (seed, hash, traits) => {
  expect(hashOf(seed)).toBe(hash)
  expect(botAvatarTraits(seed)).toEqual(traits)
})

test('a chosen face shows wherever the bot is, and a whole list is told of once', () => {
  const { host } = render(
    <>
      <BotAvatar seed="bot-1" />
      <BotAvatar seed="comet" />
    </>,
  )
  const heard = vi.fn()
  const stop = botAvatarSeeds.subscribe(heard)
  setBotAvatarSeeds([
    ['bot-1', 'comet'],
    ['bot-2', 'moss'],
  ])
  setBotAvatarSeeds([['bot-1', 'comet']])
  botAvatarSeeds.set('bot-2', 'moss')
  stop()
  expect(heard).toHaveBeenCalledTimes(1)
  const [own, comet] = Array.from(host.querySelectorAll('svg'), svg => svg.innerHTML)
  expect(own).toBe(comet)
})

test('a bot moves while it works', () => {
  const { host } = render(
    <>
      <BotAvatar seed="a" />
      <BotAvatar seed="a" mood="asleep" />
      <BotAvatar seed="a" mood="asleep" live />
      <BotAvatar seed="a" mood="error" />
    </>,
  )
  const isTurning = (svg: Element) => getComputedStyle(svg).animationName !== 'none'
  expect(Array.from(host.querySelectorAll('svg'), isTurning)).toEqual([false, false, true, true])
})

test('presence is read out, and a small avatar keeps one whole letter', async () => {
  render(<MemberAvatar member={{ name: 'Ana', initials: '𝔸K', online: true, status: 'dnd' }} size="extraSmall" />)
  await expect.element(page.getByText('Do not disturb')).toBeInTheDocument()
  await expect.element(page.getByText('𝔸', { exact: true })).toBeInTheDocument()
})
