import type { ChainedCommands, Editor } from '@tiptap/core'
import { useEditorState } from '@tiptap/react'
import type { ReactNode } from 'react'
import { Toggle } from '#design/choices/toggle.tsx'
import { MwIcon } from '#design/icons/icon.tsx'
import { MwRow } from '#design/layout/stacks.tsx'
import { ToolbarRoot } from '#kit/controls/toolbar/toolbar-parts.tsx'

type Format = {
  readonly label: string
  readonly look: ReactNode
  readonly isOn: (editor: Editor) => boolean
  readonly toggle: (chain: ChainedCommands) => ChainedCommands
}

const formats: readonly Format[] = [
  {
    label: 'Bold',
    look: <MwIcon name="bold" size="small" />,
    isOn: editor => editor.isActive('bold'),
    toggle: chain => chain.toggleBold(),
  },
  {
    label: 'Italic',
    look: <MwIcon name="italic" size="small" />,
    isOn: editor => editor.isActive('italic'),
    toggle: chain => chain.toggleItalic(),
  },
  {
    label: 'Heading',
    look: 'H2',
    isOn: editor => editor.isActive('heading', { level: 2 }),
    toggle: chain => chain.toggleHeading({ level: 2 }),
  },
  {
    label: 'Bullet list',
    look: <MwIcon name="list" size="small" />,
    isOn: editor => editor.isActive('bulletList'),
    toggle: chain => chain.toggleBulletList(),
  },
  {
    label: 'Code block',
    look: <MwIcon name="fileCode" size="small" />,
    isOn: editor => editor.isActive('codeBlock'),
    toggle: chain => chain.toggleCodeBlock(),
  },
]

export function FormattingToolbar({ editor }: { readonly editor: Editor }) {
  const active = useEditorState({
    editor,
    selector: ({ editor: current }) => formats.filter(({ isOn }) => isOn(current)).map(({ label }) => label),
  })
  return (
    // It changes the document, which those who follow somebody have before them already.
    <ToolbarRoot aria-label="Formatting" data-follow-ignore="" render={<MwRow gap="0.5" />}>
      {formats.map(({ label, look, toggle }) => (
        <Toggle
          key={label}
          size="small"
          aria-label={label}
          title={label}
          pressed={active.includes(label)}
          onPressedChange={() => void toggle(editor.chain().focus()).run()}
        >
          {look}
        </Toggle>
      ))}
    </ToolbarRoot>
  )
}
