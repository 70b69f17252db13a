import '#design/sheets.css'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { checkExamples } from '#design/testing/check-examples.tsx'
import { sampleServer } from '#modules/testing/sample-rows.ts'
import { renderWith } from '#src/backend/modules/testing/render-with.tsx'
import { render } from '#src/lib/testing/render.tsx'
import { fakeBackend } from '#src/records/testing/fake-backend.ts'
import { visibilityPermissionChange } from '../permissions/visibility-change.ts'
import { ServerRulesSetting } from './server-rules-setting.tsx'
import { ServerVisibilitySetting } from './server-visibility-setting.tsx'
import * as serverExamples from './server.examples.tsx'
import { useServerCommands } from './use-server-commands.ts'

// "Bring … back" is the name of a button that reads "Bring back".
test('everybody can use them', () => checkExamples(serverExamples, ['label-content-name-mismatch']))

test('rules follow what others save until the person writes some, which stay also when saving fails', async () => {
  const onSave = vi.fn(async () => false)
  const { rerender } = render(<ServerRulesSetting serverId="s1" rules="Be kind." onSave={onSave} />)
  const field = page.getByRole('textbox', { name: 'Rules' })
  await userEvent.click(field)
  rerender(<ServerRulesSetting serverId="s1" rules="Be very kind." onSave={onSave} />)
  await expect.element(field).toHaveValue('Be very kind.')
  await userEvent.tab()
  await userEvent.type(field, '  ')
  await userEvent.tab()
  expect(onSave).not.toHaveBeenCalled()

  await userEvent.fill(field, 'No adverts. ')
  await userEvent.tab()
  expect(onSave.mock.calls).toEqual([['No adverts. ']])
  rerender(<ServerRulesSetting serverId="s1" rules="Be kind again." onSave={onSave} />)
  await expect.element(field).toHaveValue('No adverts. ')
})

test('a server that became public without its permissions gets them by another try', async () => {
  let isDown = true
  const backend = fakeBackend({
    'server.setVisibility': () => sampleServer('s1', { visibility: 'public' }),
    'capability.applyPreset': input => {
      if (isDown) throw Object.assign(new Error('Not now'), { code: 'UNAVAILABLE', status: 503 })
      return { ...input, granted: 1, revoked: 5, appliedBy: 'me', appliedAt: '2026-11-27T12:05:00.000Z' }
    },
  })
  function Visibility() {
    const { setVisibility } = useServerCommands({ _id: 's1', name: 'Shore' })
    return (
      <ServerVisibilitySetting onPreview={visibilityPermissionChange} onConfirm={next => void setVisibility(next)} />
    )
  }
  renderWith(backend, <Visibility />, 'me')
  const makePublic = page.getByRole('button', { name: 'Make public' })
  await userEvent.click(makePublic)
  await userEvent.click(page.getByRole('button', { name: 'Cancel' }))
  expect(backend.called()).toEqual([])
  await userEvent.click(makePublic)
  await userEvent.click(page.getByRole('alertdialog').getByRole('button', { name: 'Make public' }))
  const notice = () => defaultToaster.toasts()[0]
  await expect.poll(() => notice()?.title).toBe("The server is public now, but its permissions weren't changed.")
  isDown = false
  notice()?.action?.onAction?.(new MouseEvent('click'), { source: 'mouse' })
  await expect
    .poll(backend.called)
    .toEqual(['server.setVisibility', 'capability.applyPreset', 'capability.applyPreset'])
  expect(backend.inputs().at(-1)).toMatchObject({ object: 'server:s1', preset: 'public', previousPreset: 'standard' })
})
