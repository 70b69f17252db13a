import { desktop } from '../desktop.ts'
import { strict } from '../strict.ts'

type Offered = 'askForMediaAccess' | 'getMediaAccessStatus' | 'isTrustedAccessibilityClient'

export const systemPreferences = strict<Pick<Electron.SystemPreferences, Offered>>('systemPreferences', {
  getMediaAccessStatus: () => desktop.access,
  askForMediaAccess: async () => desktop.access === 'granted',
  isTrustedAccessibilityClient: () => desktop.access === 'granted',
})
