import { useEffect } from 'react'
import { doubtConnections } from '#live/try-again.ts'
import { enter, reauth } from '#src/backend/backend.ts'
import { stepOutside } from '#src/lib/steps.ts'
import { openSettings } from '#src/navigation/settings-location.ts'
import { useNavigateTo, usePathname, type NavigateTo } from '#src/navigation/navigation.ts'
import { isMac } from './platform.ts'
import type { HostCommand } from './host-commands.ts'
import { bridge, fire } from './bridge.ts'
import { sayGoodbye } from './goodbyes.ts'
import { getHost } from './host.ts'
import { openVoiceSettings } from './voice-settings.ts'
import { getVoice } from './voice-state-reporter.tsx'

/** Does what menus, tray, shortcuts and links ask of the page, and tells the desktop application of the page. */
export function HostCommandListener() {
  const pathname = usePathname()
  const navigateTo = useNavigateTo()
  useEffect(() => getHost()?.onCommand(command => run(command, navigateTo)), [navigateTo])
  useEffect(() => getHost()?.setPath(pathname), [pathname])
  return null
}

/** Newer main processes may know more commands. */
function run(command: HostCommand, navigateTo: NavigateTo): void {
  switch (command.type) {
    case 'navigate':
      stepOutside()
      return navigateTo(command.path)
    case 'signed-in':
      return void enter()
    case 'signed-out':
      return void reauth()
    case 'leaving':
      return void leave(command.ends).finally(() => fire(bridge.shell.left()))
    case 'settings':
      return openSettings(command.page)
    case 'searching':
      // The word that follows is for no field here.
      return stepOutside(keyDown({ key: 'f', mod: true }))
    case 'woke':
      return doubtConnections()
    case 'voice-settings':
      return openVoiceSettings()
    case 'toggle-mute':
      return getVoice()?.toggleMute()
    case 'toggle-deafen':
      return getVoice()?.toggleDeafen()
    case 'toggle-camera':
      return getVoice()?.toggleCamera()
    case 'disconnect':
      return void getVoice()?.leave()
    case 'push-to-talk':
    case 'push-to-mute':
      return getVoice()?.hold(command.type, command.down)
    case 'key': {
      const event = keyDown(command)
      stepOutside(event)
      return void press(event)
    }
    case 'undo':
    case 'redo': {
      const isTaken = press(keyDown({ key: 'z', mod: true, ...(command.type === 'redo' && { shift: true }) }))
      if (!isTaken) document.execCommand(command.type) // in a field of which only the browser knows what was typed
      return undefined
    }
  }
}

/** A call goes on until the session has really ended. */
async function leave(ends: 'session' | 'page'): Promise<void> {
  await Promise.all([sayGoodbye(), ends === 'page' && getVoice()?.leave()])
}

function keyDown({ key, mod, alt, shift }: Omit<Extract<HostCommand, { type: 'key' }>, 'type'>): KeyboardEvent {
  const modifiers = { metaKey: mod && isMac, ctrlKey: mod && !isMac, altKey: alt, shiftKey: shift }
  return new KeyboardEvent('keydown', { key, ...modifiers, bubbles: true, cancelable: true })
}

/** The page's own shortcuts act on it as on a real key. Answers whether one did. */
function press(event: KeyboardEvent): boolean {
  const target = document.activeElement ?? document.body
  return !target.dispatchEvent(event)
}
