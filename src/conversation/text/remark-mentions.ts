import type { Parent, PhrasingContent, Root } from 'mdast'
import { replaceTexts } from './replace-texts.ts'

interface MentionNode extends Parent {
  type: 'mention'
  children: PhrasingContent[]
  data: { hName: 'span'; hProperties: { 'data-mention': string } }
}

declare module 'mdast' {
  interface PhrasingContentMap {
    mention: MentionNode
  }
  interface RootContentMap {
    mention: MentionNode
  }
}

/** Makes the names that the pattern finds into mentions, but for those inside of links. */
export const remarkMentions = (pattern?: RegExp) => (tree: Root) => {
  if (pattern)
    replaceTexts(
      tree,
      pattern,
      ([name]) => mentionOf(name),
      node => node.type === 'link',
    )
}

const mentionOf = (name: string): MentionNode => ({
  type: 'mention',
  children: [{ type: 'text', value: name }],
  data: { hName: 'span', hProperties: { 'data-mention': name.slice(1) } },
})
