import { useEffect } from 'react'
import { doubtConnections } from '#live/try-again.ts'
import { reauth } from '#src/backend/backend.ts'
import { openSettings } from '#src/navigation/settings-location.ts'
import { useNavigateTo, usePathname, type NavigateTo } from '#src/navigation/navigation.ts'
import { isMac } from './platform.ts'
import type { HostCommand } from './host-commands.ts'
import { bridge, fire } from './bridge.ts'
import { sayGoodbye } from './goodbyes.ts'
import { getHost } from './host.ts'
import { openVoiceSettings } from './voice-settings.ts'
import { getVoice } from './voice-state-reporter.tsx'

/** Does what menus, tray, shortcuts and links ask of the page, and tells the desktop application where the page is. */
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
      return navigateTo(command.path)
    case 'signed-in':
    case 'signed-out':
      return void reauth()
    case 'leaving':
      return void leave(command.ends).finally(() => fire(bridge.shell.left()))
    case 'settings':
      return openSettings(command.page)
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
    case 'key':
      return press(command)
    case 'undo':
    case 'redo':
      return travel(command.type)
  }
}

/** A call goes on until the session has really ended. */
async function leave(ends: 'session' | 'page'): Promise<void> {
  await Promise.all([sayGoodbye(), ends === 'page' && getVoice()?.leave()])
}

/** Editors with a history of their own take the event; of any other field the browser knows what was typed. */
function travel(step: 'undo' | 'redo') {
  const inputType = step === 'undo' ? 'historyUndo' : 'historyRedo'
  const event = new InputEvent('beforeinput', { inputType, bubbles: true, cancelable: true })
  if (document.activeElement?.dispatchEvent(event)) document.execCommand(step)
}

/** The page's own shortcuts act on it as on a real key. */
function press({ key, mod, alt, shift }: Extract<HostCommand, { type: 'key' }>) {
  const modifiers = { metaKey: mod && isMac, ctrlKey: mod && !isMac, altKey: alt, shiftKey: shift }
  const event = new KeyboardEvent('keydown', { key, ...modifiers, bubbles: true, cancelable: true })
  const target = document.activeElement ?? document.body
  target.dispatchEvent(event)
}
