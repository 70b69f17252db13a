import { MwStack } from '#design/layout/stacks.tsx'
import { AppearancePage } from './appearance-page.tsx'
import { DesktopPage } from './desktop-page.tsx'
import { ShortcutsPage } from './shortcuts-page.tsx'

export const examples = {
  shortcuts: (
    <MwStack gap={8}>
      <ShortcutsPage />
    </MwStack>
  ),
  appearance: <AppearancePage />,
  'desktop app': (
    <MwStack gap={8}>
      <DesktopPage />
    </MwStack>
  ),
}
