import { defaultToaster } from '#kit/overlays/toast/toaster.ts'

/** Copies a text, and says whether that worked. */
export async function copyText(text: string, done: string, failed: string): Promise<void> {
  try {
    await navigator.clipboard.writeText(text)
    defaultToaster.success(done)
  } catch {
    defaultToaster.error(failed)
  }
}
