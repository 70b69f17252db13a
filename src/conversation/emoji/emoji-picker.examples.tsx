import { Button } from '#design/button/button.tsx'
import { customEmojiContext } from './custom-emoji-context.ts'
import { EmojiPicker } from './emoji-picker.tsx'

const pictureOf = (color: string) =>
  `data:image/svg+xml,${encodeURIComponent(
    `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 16 16"><circle cx="8" cy="8" r="7" fill="${color}"/></svg>`,
  )}`
const entries = ['#e9a23b', '#6a9', '#a7a'].map((color, index) => ({
  id: String(index),
  name: `dot_${index}`,
  url: pictureOf(color),
}))

const picker = (open: boolean) => (
  <customEmojiContext.Provider value={entries}>
    <EmojiPicker open={open || undefined} side="bottom" align="start" onPick={() => {}}>
      <Button variant="outline">React</Button>
    </EmojiPicker>
  </customEmojiContext.Provider>
)

export const examples = { closed: picker(false) }
export const coveringExamples = { open: picker(true) }
