import '#design/sheets.css'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { checkExamples } from '#design/testing/check-examples.tsx'
import { sampleChannel } from '#modules/testing/sample-rows.ts'
import { FakeModules } from '#src/backend/modules/testing/fake-modules.tsx'
import { getDraft } from '#src/host/drafts/drafts.ts'
import { render } from '#src/lib/testing/render.tsx'
import { fakePlaces, ME } from '../testing/fake-places.ts'
import { ForumPane } from './forum-pane.tsx'
import { ForumTagsDialog } from './forum-tags-dialog.tsx'
import * as forum from './forum.examples.tsx'
import { NewForumPostDialog } from './new-forum-post-dialog.tsx'

test('everybody can use it in each of its states', () => checkExamples(forum))

function openForum(count: number, tagsOf: (index: number) => string[] = () => []) {
  const places = fakePlaces()
  places.channels.push(sampleChannel('c1'))
  const at = new Date().toISOString()
  for (let index = 0; index < count; index++) {
    places.threads.push({
      id: `t${index}`,
      serverId: 's1',
      parentId: 'c1',
      messageId: places.say('channel:c1', `Text ${index}`).id,
      name: `Post ${index}`,
      createdBy: 'ana',
      count: 1,
      archived: false,
      pinned: false,
      tags: tagsOf(index),
      createdAt: at,
      updatedAt: at,
    })
  }
  const onOpen = vi.fn()
  const pane = (tags: readonly string[]) => (
    <FakeModules backend={places.backend} viewerId={ME}>
      <ForumPane channelId="c1" name="ideas" tags={tags} onOpen={onOpen} />
    </FakeModules>
  )
  const { rerender } = render(pane(['design', 'ui']))
  return { onOpen, retag: (tags: readonly string[]) => rerender(pane(tags)) }
}
const posts = () => Array.from(document.querySelectorAll('button')).filter(button => /Text \d/.test(button.textContent))
const tag = (name: string) => page.getByRole('button', { name, exact: true })

test('posts are shown that carry all chosen tags', async () => {
  const { onOpen, retag } = openForum(3, index => ['design', 'ui'].slice(0, index))
  await expect.poll(() => posts().length).toBe(3)
  await userEvent.click(tag('design'))
  await userEvent.click(tag('ui'))
  await expect.poll(() => posts().length).toBe(1)
  await userEvent.click(page.getByText('Post 2'))
  expect(onOpen).toHaveBeenCalledWith('t2')
  retag(['design'])
  await expect.poll(() => posts().length).toBe(2)
})

test('fifty more posts come at a time; the button stays until the focus leaves it', async () => {
  openForum(60)
  await expect.poll(() => posts().length).toBe(50)
  await userEvent.click(page.getByRole('button', { name: 'Show older posts' }))
  await expect.poll(() => posts().length).toBe(60)
  const end = page.getByText('All posts loaded')
  await expect.element(end).toBeVisible()
  ;(document.activeElement as HTMLElement).blur()
  await expect.element(end).not.toBeInTheDocument()
})

test('a post needs a title and a message, and stays until it is posted', async () => {
  const onSubmit = vi.fn<() => Promise<void>>().mockRejectedValue(new Error('Not posted'))
  const onClose = vi.fn()
  const dialog = (
    <NewForumPostDialog
      forumId="f1"
      {...{ forum: '#ideas', tags: ['a', 'b'], maxTags: 1, maxTitle: 100, maxText: 1000, onSubmit, onClose }}
    />
  )
  const { unmount } = render(dialog)
  const post = page.getByRole('button', { name: 'Post', exact: true })
  await expect.element(page.getByLabelText('Title')).toHaveFocus()
  await userEvent.keyboard(' ')
  await userEvent.fill(page.getByLabelText('Message'), 'Text ')
  await expect.element(post).toBeDisabled()
  await userEvent.fill(page.getByLabelText('Title'), 'Lights')
  await userEvent.click(tag('a'))
  await expect.element(tag('b')).toBeDisabled()
  await userEvent.click(post)
  expect(onSubmit).toHaveBeenCalledWith({ title: 'Lights', text: 'Text', tags: ['a'] })
  await expect.element(post).toBeEnabled()
  expect(onClose).not.toHaveBeenCalled()

  unmount()
  onSubmit.mockImplementation(async () => {})
  render(dialog)
  await expect.element(page.getByLabelText('Message')).toHaveValue('Text ')
  await userEvent.click(post)
  await expect.poll(() => onClose.mock.calls.length).toBe(1)
  expect([getDraft('new-post:f1:title'), getDraft('new-post:f1:text')]).toEqual(['', ''])
})

test('tags are added once, and saved together', async () => {
  const onSave = vi.fn(async () => undefined)
  const onClose = vi.fn()
  render(<ForumTagsDialog tags={['a', 'b']} max={3} maxLength={20} onSave={onSave} onClose={onClose} />)
  const field = page.getByLabelText('New tag')
  await userEvent.click(field)
  await userEvent.keyboard('a{Enter}')
  await expect.element(field).toHaveValue('')
  await userEvent.keyboard(' c {Enter}')
  await expect.element(field).toBeDisabled()
  await userEvent.click(page.getByRole('button', { name: 'Remove a' }))
  await userEvent.click(page.getByRole('button', { name: 'Save' }))
  expect(onSave).toHaveBeenCalledWith(['b', 'c'])
  await expect.poll(() => onClose.mock.calls.length).toBe(1)
})

test('a tag that was typed counts when it is saved right away', async () => {
  const onSave = vi.fn(async () => undefined)
  render(<ForumTagsDialog tags={['a']} max={3} maxLength={20} onSave={onSave} onClose={() => {}} />)
  await userEvent.fill(page.getByLabelText('New tag'), 'b ')
  await userEvent.click(page.getByRole('button', { name: 'Save' }))
  expect(onSave).toHaveBeenCalledWith(['a', 'b'])
})
