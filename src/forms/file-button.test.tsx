import { expect, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { render } from '#src/lib/testing/render.tsx'
import { FileButton } from './file-button.tsx'

test('the same file can be picked twice in a row', async () => {
  const onFiles = vi.fn()
  const { host } = render(<FileButton onFiles={onFiles}>Upload</FileButton>)
  const input = host.querySelector('input')
  const open = vi.fn((event: Event) => event.preventDefault())
  input?.addEventListener('click', open)
  host.querySelector('button')?.click()
  expect(open).toHaveBeenCalledOnce()

  const file = new File(['1'], 'a.txt')
  for (let count = 0; count < 2; count++) if (input) await userEvent.upload(input, file)
  expect(onFiles.mock.calls.map(([files]) => files[0].name)).toEqual(['a.txt', 'a.txt'])
  input?.dispatchEvent(new Event('change', { bubbles: true }))
  expect(onFiles).toHaveBeenCalledTimes(2)
})
