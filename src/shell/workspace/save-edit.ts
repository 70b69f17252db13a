import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { failureMessage } from '#src/backend/backend.ts'
import { isOvertaken } from '#src/records/record-errors.ts'
import type { SaveEdit } from './workspace-state.ts'

export const saveEdit: SaveEdit = (id, patch, run, failure) => {
  const notice = `${failure} ${id}`
  defaultToaster.dismiss(notice) // its "Try again" would bring back what was typed before
  const attempt = (isSure = false) =>
    run(id, patch, isSure).catch((error: unknown) => {
      const isLate = isOvertaken(error)
      const action = { label: isLate ? 'Save mine' : 'Try again', onAction: () => void attempt(isLate) }
      const told = isLate
        ? { title: failure, description: failureMessage(error) }
        : { title: failureMessage(error, failure) }
      defaultToaster.error({ id: notice, ...told, action, duration: Infinity }) // what was typed is nowhere else
    })
  void attempt()
}
