import { expect, onTestFinished, test, vi } from 'vitest'
import { saveFile } from './download-link.tsx'

test('a gateway’s sign-in isn’t saved as the file that was asked for', async () => {
  const saved = vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(() => {})
  onTestFinished(() => saved.mockRestore())
  const page = 'data:text/html,<h1>Sign in</h1>'
  await expect(saveFile(page, 'plan.pdf')).rejects.toThrow('a web page in place of this file')
  expect(saved).not.toHaveBeenCalled()
  await saveFile(page, 'index.html')
  expect(saved).toHaveBeenCalledOnce()
})
