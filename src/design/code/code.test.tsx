import '#design/sheets.css'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from '#src/lib/testing/render.tsx'
import { checkExamples } from '../testing/check-examples.tsx'
import * as codeBlockExamples from './code-block.examples.tsx'
import { CodeBlock, MwCodeBlockCopyButton, MwCodeBlockPre } from './code-block.tsx'
import * as diffExamples from './diff.examples.tsx'
import { Diff, MwDiffFilePath, MwDiffHunk, MwDiffLine } from './diff.tsx'
import * as markdownExamples from './markdown-elements.examples.tsx'
import { mwMarkdownComponents } from './markdown-elements.tsx'

test.each(Object.entries({ codeBlockExamples, diffExamples, markdownExamples }))(
  'everybody can use the %s',
  (_, examples) => checkExamples(examples),
)

const copyButton = page.getByRole('button')
const written = vi.fn<(text: string) => Promise<void>>()
beforeEach(() => {
  written.mockReset().mockResolvedValue(undefined)
  vi.spyOn(navigator.clipboard, 'writeText').mockImplementation(written)
})
afterEach(() => vi.restoreAllMocks())

const highlighted = (
  <MwCodeBlockPre>
    <code>
      <span className="mw-code-keyword">const</span> a = 1
    </code>
  </MwCodeBlockPre>
)

test('copies the text without its colours, and says so for a while', async () => {
  render(
    <CodeBlock>
      <MwCodeBlockCopyButton aria-label="Copy a.ts" />
      {highlighted}
    </CodeBlock>,
  )
  await userEvent.click(copyButton)
  expect(written.mock.calls).toEqual([['const a = 1']])
  await expect.element(copyButton).toHaveAccessibleName('Copied')
  await expect.element(copyButton).toHaveAccessibleName('Copy a.ts')
})

test('never claims to have copied what it did not', async () => {
  const { rerender } = render(<MwCodeBlockCopyButton aria-label="Copy" />)
  await userEvent.click(copyButton)
  expect(written).not.toHaveBeenCalled()

  written.mockRejectedValue(new Error('refused'))
  rerender(
    <CodeBlock>
      <MwCodeBlockCopyButton aria-label="Copy" />
      {highlighted}
    </CodeBlock>,
  )
  await userEvent.click(copyButton)
  expect(written).toHaveBeenCalledOnce()
  await expect.element(copyButton).toHaveAccessibleName('Copy')
})

test('selected lines of a diff are copied without numbers and signs, and with the empty ones', () => {
  const { host } = render(
    <Diff>
      <MwDiffHunk>
        <MwDiffLine kind="removed" number={1}>
          old
        </MwDiffLine>
        <MwDiffLine kind="added" number={1}>
          {''}
        </MwDiffLine>
        <MwDiffLine kind="added" number={2}>
          new
        </MwDiffLine>
      </MwDiffHunk>
    </Diff>,
  )
  getSelection()?.selectAllChildren(host)
  expect(getSelection()?.toString()).toBe('old\n\nnew')
  expect(host.textContent).toBe('1\u2212removed: old1+added: 2+added: new')
})

test('a path that is too long shows its end', () => {
  const { host } = render(
    <div style={{ display: 'flex', width: 100 }}>
      <MwDiffFilePath>packages/client/src/retry.ts</MwDiffFilePath>
    </div>,
  )
  const path = host.querySelector('h3')?.getBoundingClientRect()
  const text = host.querySelector('bdi')?.getBoundingClientRect()
  expect(text?.right).toBeCloseTo(path?.right ?? 0, 0)
  expect(text?.left).toBeLessThan(path?.left ?? 0)
})

test('markdown elements take all attributes but the place in the syntax', () => {
  const { code: Code, pre: Pre } = mwMarkdownComponents
  const { host } = render(
    <>
      <Code node={{}} className="own">
        a
      </Code>
      <Pre>
        <Code>a</Code>
      </Pre>
    </>,
  )
  const [inline, inBlock] = host.querySelectorAll('code')
  expect([inline?.hasAttribute('node'), inline?.classList.contains('own')]).toEqual([false, true])
  const tints = [inline, inBlock].map(code => code && getComputedStyle(code).backgroundColor)
  expect(tints[1]).toBe('rgba(0, 0, 0, 0)')
  expect(tints[0]).not.toBe(tints[1])
})

test.each([
  { width: 100, scrolls: true },
  { width: 250, scrolls: false },
])('a table of $width px breaks addresses and code, and scrolls before it breaks a word', ({ width, scrolls }) => {
  const { table: Table, td: Td, a: Link, code: Code } = mwMarkdownComponents
  const { host } = render(
    <div style={{ overflowWrap: 'anywhere', width }}>
      <Table>
        <tbody>
          <tr>
            <Td>lighthouse</Td>
            <Td>
              harbour <Link href="#a">{'example.com/'.repeat(9)}</Link> <Code>{'src/lib/'.repeat(9)}</Code>
            </Td>
          </tr>
        </tbody>
      </Table>
    </div>,
  )
  const { scrollWidth = 0, clientWidth = 0 } = host.querySelector('table') ?? {}
  expect(scrollWidth > clientWidth).toBe(scrolls)
})
