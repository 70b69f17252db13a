import { ServerEmojiSetting } from './server-emoji-setting.tsx'

const nothing = () => {}
const PICTURE = `data:image/svg+xml,${encodeURIComponent('<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 1 1"><circle cx=".5" cy=".5" r=".5" fill="teal"/></svg>')}`
const ways = { onAdd: nothing, onRename: async () => {}, onRemove: nothing }

export const examples = {
  none: <ServerEmojiSetting emoji={[]} {...ways} />,
  one: <ServerEmojiSetting emoji={[{ id: 'e1', name: 'party', url: PICTURE }]} {...ways} />,
}
