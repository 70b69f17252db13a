import { SetAsideDialog } from './set-aside-dialog.tsx'

export const examples = {}
export const coveringExamples = {
  dialog: <SetAsideDialog title="Sync charts while ashore" open onOpenChange={() => {}} onSet={() => {}} />,
}
