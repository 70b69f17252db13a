import { liveAccount } from '../testing/live-account.ts'
import { CloudflareAccountPanel } from './cloudflare-account-panel.tsx'

export const examples = {
  'the way to an account': <CloudflareAccountPanel connection={liveAccount()} />,
}
