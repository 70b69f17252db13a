import { gifCustomer } from './gif-memory.ts'
import type { GifProvider } from './gif-provider.ts'
import { type GifSettings, gifSettings } from './gif-settings.ts'
import { giphy } from './giphy.ts'
import { klipy } from './klipy.ts'

export const gifProviders = (settings: GifSettings = gifSettings): readonly GifProvider[] => [
  klipy(settings, gifCustomer()),
  giphy(settings),
]
