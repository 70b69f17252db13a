import { useState } from 'react'
import { expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { render } from '#src/lib/testing/render.tsx'
import { CancelButton } from './cancel-button.tsx'
import { useDialogWork } from './use-dialog-work.ts'

const button = (name: string) => page.getByRole('button', { name })

test('a dialog can be left while it waits, and its late answer closes no other', async () => {
  const answers = Array.from({ length: 3 }, () => Promise.withResolvers<void>())
  const work = vi.fn((at: number) => answers[at]?.promise ?? Promise.resolve())
  const onClose = vi.fn()
  function Form({ at }: { readonly at: number }) {
    const { isBusy, error, run } = useDialogWork(work, { failure: 'Couldn’t do it.', onClose })
    return (
      <>
        <button type="button" onClick={() => void run(at)}>
          Do {at}
        </button>
        <CancelButton busy={isBusy} onClick={onClose} />
        {error}
      </>
    )
  }
  function Forms() {
    const [at, setAt] = useState(0)
    return (
      <>
        <Form key={at} at={at} />
        <button type="button" onClick={() => setAt(at + 1)}>
          Next
        </button>
      </>
    )
  }
  render(<Forms />)
  for (const at of [0, 1, 2]) {
    await button(`Do ${at}`).click()
    await expect.element(button('Close')).toBeEnabled()
    if (at < 2) await button('Next').click()
  }
  answers[0]?.resolve()
  answers[1]?.reject(new Error('Too late.'))
  await expect.poll(() => defaultToaster.toasts().map(({ title }) => title)).toContain('Too late.')
  expect(onClose).not.toHaveBeenCalled()
  answers[2]?.reject(new Error('No room.'))
  await expect.element(page.getByText('No room.')).toBeVisible()
  await expect.element(button('Cancel')).toBeEnabled()
})
