import { useEffect, useState } from 'react'
import { MutedText } from '#design/type/text.tsx'
import { SettingsActionRow } from '#src/forms/setting-rows/settings-rows.tsx'
import { getHost } from '#src/host/host.ts'
import { createLatest } from '#src/lib/latest.ts'

type KeysStatus = { readonly available: boolean; readonly permitted: boolean }

/** Says what is missing for keys that are held in other applications. */
export function PushToTalkPermissionRow() {
  const status = useKeysStatus()
  if (!status || (status.available && status.permitted)) return null
  if (!status.available)
    return <MutedText>Push to talk works only while harborloom is focused on this computer.</MutedText>
  return (
    <SettingsActionRow
      id="push-to-talk-permission"
      label="Allow in the background"
      hint="macOS asks for Accessibility so push to talk works in other apps. Restart harborloom after allowing it."
      action="Allow"
      onClick={() => getHost()?.askKeyPermission()}
    />
  )
}

/** Asks again whenever the person comes back, perhaps from the system's settings. */
function useKeysStatus(): KeysStatus | undefined {
  const [status, setStatus] = useState<KeysStatus>()
  useEffect(() => {
    const beginAsking = createLatest()
    const ask = async () => {
      const isLatest = beginAsking()
      const answer = await getHost()
        ?.keysStatus()
        .catch(() => undefined) // the row stays as it was
      if (answer && isLatest()) setStatus(answer)
    }
    void ask()
    const again = () => void ask()
    window.addEventListener('focus', again)
    return () => window.removeEventListener('focus', again)
  }, [])
  return status
}
