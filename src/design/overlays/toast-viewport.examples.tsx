import { createToaster } from '#kit/overlays/toast/toaster.ts'
import type { ToastFields } from '#kit/overlays/toast/toast-record.ts'
import { Button } from '../button/button.tsx'
import { MwIcon } from '../icons/icon.tsx'
import { MwRow } from '../layout/stacks.tsx'
import { MwToastViewport } from './toast-viewport.tsx'

const TOASTS: readonly ToastFields[] = [
  { type: 'success', title: 'Saved' },
  { type: 'error', title: 'Couldn’t save', description: 'The server didn’t answer.', action: { label: 'Try again' } },
  { type: 'warning', title: 'Nearly out of credit', description: 'Answers stop in about an hour.' },
  { type: 'info', title: 'A new version is ready' },
  { type: 'loading', title: 'Uploading 3 files' },
  { title: 'Ines joined the channel' },
  {
    title: 'Mara',
    description: 'Incoming call',
    duration: Infinity,
    data: { media: <MwIcon name="person" size="large" />, actionVariant: 'success' },
    action: { label: 'Answer' },
    cancel: { label: 'Decline' },
  },
]

const toaster = createToaster()

const shown = (toasts: readonly ToastFields[], place: { side: 'top' | 'bottom'; align: 'center' | 'end' }) => {
  const own = createToaster()
  for (const toast of toasts) own(toast, { duration: Infinity })
  return <MwToastViewport toaster={own} maxVisible={toasts.length} {...place} />
}

export const examples = {
  'press for a toast': (
    <MwRow>
      {TOASTS.map((toast, index) => (
        <Button key={index} variant="outline" onClick={() => void toaster(toast)}>
          {toast.title}
        </Button>
      ))}
      <MwToastViewport toaster={toaster} />
    </MwRow>
  ),
}

export const coveringExamples = {
  'below, at the end': shown(TOASTS, { side: 'bottom', align: 'end' }),
  'above, in the middle': shown(TOASTS.slice(4), { side: 'top', align: 'center' }),
}
