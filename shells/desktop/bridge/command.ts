/** What menus, tray, shortcuts and links ask of the main window: the data of its event `command`. */
export type Command =
  | {
      readonly type:
        | 'signed-in'
        | 'signed-out'
        | 'guest-sign-out'
        | 'voice-settings'
        | 'toggle-mute'
        | 'toggle-deafen'
        | 'toggle-camera'
        | 'disconnect'
        /** Of the Edit menu: they are for where the focus is. */
        | 'undo'
        | 'redo'
        /** The computer has slept. */
        | 'woke'
        /** The quick switcher or the search was asked for by a key that the page was too young to hear. */
        | 'searching'
    }
  | { readonly type: 'settings'; readonly page: string }
  /** The session or the page is about to end. The page answers with `shell.left` once it has told the others. */
  | { readonly type: 'leaving'; readonly ends: 'session' | 'page' }
  /** The key was held or let go. */
  | { readonly type: 'push-to-talk' | 'push-to-mute'; readonly down: boolean }
  /** The page replays it as a key press; `mod` is the Command or the Control key. */
  | {
      readonly type: 'key'
      readonly key: string
      readonly mod?: true
      readonly alt?: true
      readonly shift?: true
    }
