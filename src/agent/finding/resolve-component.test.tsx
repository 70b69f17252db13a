import { beforeEach, expect, test } from 'vitest'
import type { ReactNode } from 'react'
import { ButtonRoot } from '#kit/controls/button/button-root.tsx'
import { SwitchRoot } from '#kit/controls/checkbox/checkbox-parts.tsx'
import { MenuContextTrigger, MenuTrigger } from '#kit/menus/menu/menu-parts.tsx'
import { MenuRoot } from '#kit/menus/menu/menu-root.tsx'
import { InputRoot } from '#kit/text-entry/text-roots.tsx'
import { DialogContent, DialogRoot } from '#kit/overlays/dialog/dialog-parts.tsx'
import { render } from '#src/lib/testing/render.tsx'
import { startAgentLayer } from '../components/agent-layer.ts'
import { Section, Select, Tabs } from '../components/testing/kit-page.tsx'
import { AgentPage } from './agent-page.ts'
import type { AllowRequest } from './allow.ts'
import { behindClosedText } from './explore.ts'
import type { Purpose } from './find-component.ts'
import { resolveComponent } from './resolve-component.ts'

beforeEach(startAgentLayer)

const renew = <SwitchRoot aria-label="Auto renew" />
const row = (name: string) => (
  <li>
    {name} <ButtonRoot>Delete</ButtonRoot>
  </li>
)

/** What the name leads to, or what the agent is told instead; refs are left out. */
async function resolved(page: ReactNode, name: string, purpose?: Purpose) {
  render(page)
  await Promise.resolve()
  const found = resolveComponent(new AgentPage({}), name, purpose)
  const text = await found.then(
    ({ entry }) => [entry.component, entry.label, entry.row].filter(Boolean).join(' '),
    (error: Error) => error.message,
  )
  return text.replace(/\bc\d+/g, 'c')
}

const people = (
  <ul>
    {row('Ada')}
    {row('Bob')}
  </ul>
)
const menuOfButton = (
  <MenuRoot>
    <MenuTrigger render={<ButtonRoot />}>More</MenuTrigger>
  </MenuRoot>
)
const channel = (
  <MenuRoot>
    <MenuContextTrigger data-agent-subject="design">
      <ButtonRoot>design Unread</ButtonRoot>
    </MenuContextTrigger>
  </MenuRoot>
)
const channelAndMessage = (
  <>
    {channel}
    <MenuRoot>
      <MenuContextTrigger data-agent-subject="Ada’s message: The design is done">The design is done</MenuContextTrigger>
    </MenuRoot>
  </>
)
const comment = (
  <>
    <InputRoot aria-label="Comment" />
    <ButtonRoot disabled>Comment</ButtonRoot>
  </>
)
const newPost = (
  <DialogRoot defaultOpen>
    <DialogContent aria-label="New post">
      <ButtonRoot>Post</ButtonRoot>
    </DialogContent>
  </DialogRoot>
)

type Case = { readonly how: string; readonly page: ReactNode; readonly name: string; readonly found: string } & Purpose
const cases: readonly Case[] = [
  { how: 'by its row', page: people, name: 'Bob', found: 'button Delete Bob' },
  { how: 'by an item', page: <Select label="Size" items={['Small', 'Large']} />, name: 'large', found: 'select Size' },
  { how: 'by its kind', page: <Select label="Size" items={[]} />, name: 'select', found: 'select Size' },
  { how: 'a button, not its menu', page: menuOfButton, name: 'More', action: 'press', found: 'button More' },
  {
    how: 'what can be pressed',
    page: [<SwitchRoot key="news" aria-label="Tea news" />, <ButtonRoot key="time">Tea time</ButtonRoot>],
    name: 'Tea',
    action: 'press',
    found: 'button Tea time',
  },
  { how: 'a button, not its dialog', page: newPost, name: 'Post', action: 'press', found: 'button Post' },
  {
    how: 'the menu of a button, for what is in it',
    page: menuOfButton,
    name: 'More',
    action: 'press',
    pressText: 'Delete',
    found: 'menu More',
  },
  {
    how: 'a button, not the menus of a right click',
    page: channelAndMessage,
    name: 'design',
    action: 'press',
    found: 'button design Unread',
  },
  {
    how: 'the menu of a right click, for what is in it',
    page: channel,
    name: 'design',
    action: 'press',
    pressText: 'Mute',
    found: 'menu design',
  },
  {
    how: 'a button that is disabled, not its field',
    page: comment,
    name: 'Comment',
    action: 'press',
    found: 'button Comment',
  },
  {
    how: 'on a closed tab',
    page: <Tabs panels={{ General: '', Billing: renew }} />,
    name: 'Billing > Auto renew',
    found: 'switch Auto renew',
  },
  {
    how: 'by its section and label without a sign between them',
    page: <Tabs panels={{ Billing: renew, General: '' }} />,
    name: 'Billing Auto renew',
    found: 'switch Auto renew',
  },
  {
    how: 'the same on a closed tab',
    page: <Tabs panels={{ General: '', Billing: renew }} />,
    name: 'Billing Auto renew',
    found: 'switch Auto renew',
  },
  {
    how: 'two closed sections deep',
    page: <Tabs panels={{ General: '', Billing: <Section label="More">{renew}</Section> }} />,
    name: 'Auto renew',
    found: 'switch Auto renew',
  },
  {
    how: 'not: there are two, in rows',
    page: people,
    name: 'Delete',
    action: 'press',
    found:
      `"Delete" names 2 components: c Delete (Ada), c Delete (Bob). Use a ref. A page tells them apart with a word in ` +
      `one label the other lacks, like a verb or the row's name.`,
  },
  {
    how: 'not: there is one on each of two closed tabs',
    page: <Tabs panels={{ General: '', Billing: renew, Plan: renew }} />,
    name: 'Auto renew',
    found: `"Auto renew" is in 2 closed sections: Billing, Plan. Put the one you mean first, like "Billing > Auto renew".`,
  },
  {
    how: 'not: it is hidden from agents',
    page: <p data-agent-hidden="">{renew}</p>,
    name: 'Auto renew',
    found: `"Auto renew" isn't available to agents here. Ask the person.`,
  },
  {
    how: 'not: there is no such place',
    page: <Section label="More" />,
    name: 'Billing > Auto renew',
    found: `No "Auto renew" in a section or tab named like "Billing".`,
  },
]
test.each(cases)('finds a component $how', async ({ page, name, found, ...purpose }) => {
  expect(await resolved(page, name, purpose)).toBe(found)
})

test('asks before it opens a section, and opens none that needs a person', async () => {
  render(
    <>
      <Tabs panels={{ General: '', Billing: renew }} />
      <div data-agent-confirm="Shows the card">
        <Section label="Card">{renew}</Section>
      </div>
    </>,
  )
  await Promise.resolve()
  const asked: AllowRequest[] = []
  const page = new AgentPage({ allow: request => asked.push(request) < 0 })
  await expect(resolveComponent(page, 'Auto renew')).rejects.toThrow('It may be behind one of these')
  expect(asked).toMatchObject([{ component: 'tabs', action: 'setValue', args: ['billing'] }])
  expect(document.querySelector('[role="switch"]')).toBeNull()
})

test('tells what is behind closed sections, and leaves them closed', async () => {
  const sections = Array.from({ length: 30 }, (_, index) => (
    <Section key={index} label={`Part ${index}`}>
      {Array.from({ length: 9 }, (_row, item) => (
        <ButtonRoot key={item}>{`Button ${item}`}</ButtonRoot>
      ))}
    </Section>
  ))
  const { host } = render(sections)
  await Promise.resolve()
  const page = new AgentPage({})
  const text = await behindClosedText(page)
  expect(text).toContain('Part 3: Button 0, Button 1')
  expect(text).toContain('Button 7 and 1 more. Part 4')
  expect(text).not.toContain('Part 24')
  expect(page.exploration.isCut).toBe(true)
  expect(host.querySelectorAll('[aria-expanded="true"]')).toHaveLength(0)
})
