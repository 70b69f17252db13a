import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { failureMessage } from '#src/backend/backend.ts'
import type { SaveEdit } from './workspace-state.ts'

export const saveEdit: SaveEdit = (id, patch, run, failure) => {
  const attempt = () =>
    run(id, patch).catch((error: unknown) => {
      const action = { label: 'Try again', onAction: () => void attempt() }
      defaultToaster.error({ title: failureMessage(error, failure), action })
    })
  void attempt()
}
