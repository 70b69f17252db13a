import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { backendUrl } from '#src/backend/backend.ts'
import { appLinkHref } from '#src/navigation/app-links.ts'
import { usePathname } from '#src/navigation/navigation.ts'

/** Copies a link to the place that is open, and to something in it. Nothing where the address names no place. */
export function useCopyLink() {
  const path = usePathname()
  if (!path.startsWith('/channels/')) return undefined
  return async (search: { readonly thread?: string; readonly message?: string }, done: string) => {
    try {
      await navigator.clipboard.writeText(appLinkHref(path, search, backendUrl))
      defaultToaster(done)
    } catch {
      defaultToaster.error("Couldn't copy link.")
    }
  }
}
