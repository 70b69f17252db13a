import { useWorkspace } from '../workspace/workspace-state.ts'
import { DevToolsDialog } from './dev-tools-dialog.tsx'

/** The developer tools for the place that is open. */
export function WorkspaceDevTools({ onClose }: { readonly onClose: () => void }) {
  const flags = useWorkspace()?.flags
  if (!flags) return null
  return (
    <DevToolsDialog
      open
      onOpenChange={open => !open && onClose()}
      flags={flags.flags}
      overrideCount={flags.overrideCount}
      loading={flags.loading}
      onToggle={flags.setOverride}
      onResetFlag={key => flags.setOverride(key, null)}
      onResetAll={flags.resetAll}
      onRefresh={flags.refresh}
      shareUrl={() => flags.shareUrl}
      inspect={flags.inspect}
    />
  )
}
