import { TextPreview } from './text-preview.tsx'

const addressOf = (text: string) => `data:text/plain;charset=utf-8,${encodeURIComponent(text)}`

const MARKDOWN = `# Release notes

Messages are sent again
when the [connection](https://harborloom.example) comes back. Never follow [this](javascript:alert(1)).

- [x] Drafts are kept
- [ ] Pictures are smaller

> Nothing is lost when you close the window.

| Region | Delay |
| ------ | ----: |
| Europe | 24 ms |

\`\`\`sh
npm run build
\`\`\`

<b>no markup</b> and **strong** text with \`code\`
`
const CODE = `/** Waits longer each time. */
export const delayOf = (attempt: number) => Math.min(30_000, 2 ** attempt * 500)

throw new Error("offline")
`
const LOG = '12:30:04 connected\n12:30:09 lost the connection, trying again\n'

export const examples = {
  markdown: <TextPreview kind="markdown" url={addressOf(MARKDOWN)} name="notes.md" contentType="text/markdown" />,
  code: <TextPreview kind="code" url={addressOf(CODE)} name="delay.ts" contentType="text/typescript" />,
  text: <TextPreview kind="text" url={addressOf(LOG)} name="today.log" contentType="text/plain" />,
  'a file that is gone': <TextPreview kind="text" url="about:gone" name="today.log" contentType="text/plain" />,
}
