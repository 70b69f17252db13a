import type { Element } from 'hast'
import type { WrittenCode } from './colored-code.tsx'
import { highlightCodeBlocks, loadCodeLanguage } from './highlight-code.ts'

addEventListener(
  'message',
  ({ data }: MessageEvent<WrittenCode>) => void colored(data).then(nodes => postMessage(nodes)),
)

async function colored({ code, language }: WrittenCode) {
  await loadCodeLanguage(language)
  postMessage('begins') // what follows may never end
  const properties = { className: [`language-${language}`] }
  const block: Element = { type: 'element', tagName: 'code', properties, children: [{ type: 'text', value: code }] }
  const frame: Element = { type: 'element', tagName: 'pre', properties: {}, children: [block] }
  highlightCodeBlocks()({ type: 'root', children: [frame] })
  return block.children
}
