import { expect, test } from 'vitest'
import { checkExamples } from '#design/testing/check-examples.tsx'
import { render } from '#src/lib/testing/render.tsx'
import * as introExamples from './intro.examples.tsx'
import { ServerSetupRows } from './server-setup-rows.tsx'

test('everybody can use it in each of its states', () =>
  // A step is called by its title; what stands below that is its description.
  checkExamples(introExamples, ['label-content-name-mismatch']))

test('the last step ends the set-up with a word, unless it was done before', async () => {
  const rows = (done: string[]) => <ServerSetupRows onInvite={() => {}} onTryBot={() => {}} done={done} />
  const { host, rerender } = render(rows(['invite']))
  expect(host.querySelectorAll('button')).toHaveLength(2)
  expect(host.textContent).not.toContain('set up')
  rerender(rows(['invite', 'bot']))
  expect(host.querySelector('[role=status]')?.textContent).toBe('Your server is set up.')
  await expect.poll(() => host.querySelector('button')).toBeNull()

  expect(render(rows(['invite', 'bot'])).host.textContent).toBe('')
})
