import { ScreenContexts } from '../workspace/screen-contexts.tsx'
import type { DialogProps } from './dialog-props.ts'
import { AppSetupDialog, SavedSetup } from './late-parts.ts'

export const SetupBot = ({ request: { from, bot }, workspace, onClose }: DialogProps<'setupBot'>) => (
  <ScreenContexts>
    <AppSetupDialog
      meId={workspace.me.id}
      server={workspace.server}
      from={from}
      bot={bot}
      onMade={() => workspace.welcomeSteps.mark('bot')}
      onClose={onClose}
    />
  </ScreenContexts>
)

export const SavedBotSetup = (props: DialogProps<'savedSetup'>) => (
  <ScreenContexts>
    <SavedSetup {...props} />
  </ScreenContexts>
)
