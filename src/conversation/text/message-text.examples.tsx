import { MwStack } from '#design/layout/stacks.tsx'
import { customEmojiContext } from '../emoji/custom-emoji-context.ts'
import { mentionPatternContext } from './mention-pattern-context.ts'
import { MessageText } from './message-text.tsx'
import { ProfileCardProvider } from './profile-card.tsx'
import type { Reference } from './reference.ts'
import { ReferenceContext } from './reference-context.ts'

const CAT = `data:image/svg+xml,${encodeURIComponent(
  '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 16 16"><circle cx="8" cy="9" r="6" fill="#e9a23b"/><path d="M3 6V1l4 3zm10 0V1L9 4z" fill="#e9a23b"/></svg>',
)}`
const emoji = [{ id: '1', name: 'cat', url: CAT }]

const resolve = ({ kind, id, label }: Reference) => ({
  label,
  missing: label === 'gone',
  member: kind === 'bot' ? { name: label, bot: true, seed: id } : undefined,
})

const said = (text: string, state: { readonly edited?: boolean; readonly caret?: boolean } = {}) => (
  <customEmojiContext.Provider value={emoji}>
    <mentionPatternContext.Provider value={/@(?:Mara Lindt|here)/giu}>
      <ReferenceContext value={{ open() {}, resolve }}>
        <ProfileCardProvider card={name => name === 'Mara Lindt' && <div style={{ padding: 16 }}>{name}</div>}>
          <div style={{ maxWidth: 560 }}>
            <MessageText text={text} {...state} />
          </div>
        </ProfileCardProvider>
      </ReferenceContext>
    </mentionPatternContext.Provider>
  </customEmojiContext.Provider>
)

export const examples = {
  'plain words': said('I moved the meeting to Thursday.\nSame room as last time, see https://harborloom.example/rooms'),
  'people, places and emoji': said(
    '@Mara Lindt can you look at [#release](channel:1) and [Crash on start](card:2) before [#gone](channel:3)? @here :cat: [@Scout](bot:b1) thanks 🙏',
  ),
  'all kinds of blocks': said(`# Release notes

Messages are sent again when the **connection** comes back, *without* losing ~~any~~ one. Set \`attempts\` to change how often.

- Drafts are kept
- Two steps remain:
  1. Read the report
  2. Approve it

- [x] Tests pass
- [ ] Notes are written

| Region | Delay |
| ------ | ----: |
| Europe | 24 ms |

---

> Nothing is lost when you close the window.
It begins where you left it.
-# Measured on a laptop from 2019`),
  code: said(
    '```ts\nexport const delayOf = (attempt: number) =>\n  Math.min(30_000, 2 ** attempt * 500) // longer each time\n```\n```\nplain text\n```',
  ),
  spoilers: said('The murderer is ||the *gardener*, see https://harborloom.example||.'),
  'quoted to the end': said('He wrote:\n>>> Dear all,\n\n- one\n- two\n```js\nlet a = 1\n```'),
  'only emoji': said('🎉 :cat: 👩‍💻'),
  edited: (
    <MwStack gap={4}>
      {said('One line.', { edited: true })}
      {said('Two paragraphs.\n\nThe second one.', { edited: true })}
    </MwStack>
  ),
  'still being written': said('First I read the file.\n\nThen I looked at **the tes', { caret: true }),
}
