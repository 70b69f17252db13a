import { expect, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { render } from '#src/lib/testing/render.tsx'
import { checkExamples } from '../testing/check-examples.tsx'
import { LoadFailed } from './load-failed.tsx'
import * as statesExamples from './states.examples.tsx'

test('everybody can use them', () => checkExamples(statesExamples))

test('one more try at a time', async () => {
  const onRetry = vi.fn()
  const { host, rerender } = render(<LoadFailed what="your servers" onRetry={onRetry} />)
  const button = host.querySelector('button')
  if (button) await userEvent.click(button)
  rerender(<LoadFailed what="your servers" onRetry={onRetry} retrying />)
  button?.click()
  expect([onRetry.mock.calls, button?.ariaDisabled]).toEqual([[[]], 'true'])
})
