import '#design/sheets.css'
import { afterEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from '#src/lib/testing/render.tsx'
import { checkExamples } from '../testing/check-examples.tsx'
import { ColoredFile } from './colored-file.tsx'
import * as textPreviewExamples from './text-preview.examples.tsx'
import { TextPreview } from './text-preview.tsx'

test('everybody can use it in each of its states', () =>
  checkExamples(textPreviewExamples, [], () => expect.poll(() => page.getByText('Loading file…').length).toBe(0)))

type Answer = () => Promise<Response> | Response
const answers = new Map<string, Answer>()
const answering = (texts: Readonly<Record<string, Answer>>) => {
  for (const [url, answer] of Object.entries(texts)) answers.set(url, answer)
  vi.spyOn(globalThis, 'fetch').mockImplementation(async url => {
    const answer = answers.get(typeof url === 'string' ? url : '')
    return answer ? answer() : new Response(null, { status: 404 })
  })
}
afterEach(() => {
  answers.clear()
  vi.restoreAllMocks()
})

const markdown = { kind: 'markdown', name: 'notes.md', contentType: 'text/markdown' } as const
const plain = { kind: 'text', name: 'today.log', contentType: 'text/plain' } as const

test('markdown from outside brings no addresses that act, and no markup', async () => {
  const text = [
    '[evil](javascript:alert(1)) [good](HTTPS://a.example) [anchor](#top) [here](/etc/passwd)',
    '![picture](javascript:alert(1))',
    '<img src=x onerror=alert(1)>',
  ].join('\n\n')
  answering({ '/notes.md': () => new Response(text) })
  const { host } = render(<TextPreview {...markdown} url="/notes.md" />)
  await expect.element(page.getByRole('link', { name: 'good' })).toHaveAttribute('target', '_blank')
  const links = Array.from(host.querySelectorAll('a'), link => link.getAttribute('href'))
  expect(links).toEqual(['HTTPS://a.example', '#top'])
  const pictures = Array.from(host.querySelectorAll('img'), image => [image.alt, image.getAttribute('src') ?? ''])
  expect(pictures).toEqual([['picture', '']])
})

test('only the file that was asked for last is shown, in its preview', async () => {
  const late = Promise.withResolvers<Response>()
  answering({
    '/a.md': () => new Response('# First'),
    '/b.md': () => late.promise,
    '/c.md': () => new Response('# Third'),
  })
  const { rerender } = render(<TextPreview {...markdown} url="/a.md" />)
  await userEvent.click(page.getByRole('tab', { name: 'Raw' }))
  await expect.element(page.getByText('# First')).toBeVisible()
  rerender(<TextPreview {...markdown} url="/b.md" />)
  await expect.element(page.getByRole('status')).toHaveTextContent('Loading file…')
  rerender(<TextPreview {...markdown} url="/c.md" />)
  late.resolve(new Response('# Second'))
  await expect.element(page.getByRole('heading', { name: 'Third' })).toBeVisible()
})

test('a text that no parser gets through is shown raw', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {}) // React reports what was caught
  answering({ '/deep.md': () => new Response(`${'> '.repeat(20_000)}deep`) })
  render(<TextPreview {...markdown} url="/deep.md" />)
  await expect.element(page.getByRole('button', { name: 'Copy markdown' })).toBeVisible()
})

test('a long file says that it is cut, a missing one why it is not there', async () => {
  answering({ '/long.log': () => new Response('a'.repeat(3 * 1024 * 1024)) })
  const { rerender } = render(<TextPreview {...plain} url="/long.log" />)
  await expect.element(page.getByRole('status')).toHaveTextContent(/^Showing the first 2 MB/)
  await expect.element(page.getByRole('button', { name: 'Copy Plain text' })).toBeVisible()
  rerender(<TextPreview {...plain} url="/gone.log" />)
  await expect.element(page.getByRole('alert')).toHaveTextContent('Couldn’t load this file (404).')
})

test('code can be read at once, and gets its colours beside the page', async () => {
  const code = (text: string) => <ColoredFile text={text} language="typescript" maxLength={11} />
  const { host, rerender } = render(code('const a = 10'))
  expect(host.textContent).toBe('const a = 10')
  rerender(code('const a = 1'))
  expect(host.querySelector('span')).toBe(null)
  await expect.element(page.getByText('const', { exact: true })).toHaveClass('hljs-keyword')
  rerender(code('const a = 10'))
  expect(host.querySelector('span')).toBe(null)
  expect(host.textContent).toBe('const a = 10')
})
