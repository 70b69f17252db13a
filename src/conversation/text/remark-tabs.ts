import type { Root } from 'mdast'
import { replaceTexts } from './replace-texts.ts'

/** Keeps tabs, each of which would read as one blank: what was copied from a spreadsheet would change its column. */
export const remarkTabs = () => (tree: Root) =>
  replaceTexts(tree, /\t+/g, ([value]) => ({
    type: 'emphasis',
    children: [{ type: 'text', value }],
    data: { hName: 'span', hProperties: { 'data-tab': '' } },
  }))
