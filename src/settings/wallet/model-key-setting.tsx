import { currentProfileId } from '#src/backend/backend.ts'
import { OwnModelKeySetting } from '#src/models/settings/own-model-key-setting.tsx'

/** The model key of a wallet's bots; without a wallet, of one's own. */
export function ModelKeySetting({ walletId }: { readonly walletId?: string }) {
  const placeId = walletId ?? currentProfileId()
  return placeId && <OwnModelKeySetting placeId={placeId} whose={walletId ? 'this server pays for' : 'you pay for'} />
}
