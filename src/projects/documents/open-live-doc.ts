import * as stylex from '@stylexjs/stylex'
import { Editor, Extension } from '@tiptap/core'
import Collaboration from '@tiptap/extension-collaboration'
import CollaborationCaret from '@tiptap/extension-collaboration-caret'
import Image from '@tiptap/extension-image'
import type { Node as ProseMirrorNode } from '@tiptap/pm/model'
import type { EditorView } from '@tiptap/pm/view'
import { yCursorPluginKey, ySyncPluginKey } from '@tiptap/y-tiptap'
import type { Transaction } from 'yjs'
import { defaultToaster } from '#kit/overlays/toast/toaster.ts'
import { undoInput } from '#kit/text-entry/field-undo.ts'
import { mwMarkdownClasses } from '#design/code/markdown-elements.tsx'
import { spaceTokens } from '#design/tokens/tokens.stylex.ts'
import type { Output } from '#modules/output/data.ts'
import { refuseFiles } from '#src/conversation/composer/refuse-files.ts'
import {
  contentOf,
  documentExtensions,
  giveLinesText,
  normalMarkdown,
  seedMarkdown,
  toMarkdown,
  writeContent,
} from '#src/lib/markdown-document.ts'
import { textIn } from '#src/host/drafts/drafts.ts'
import type { LiveRecordsStore } from '#src/store/live-records-store.ts'
import { collaboratorCaret, randomColor } from './collaborator-caret.ts'
import { firstContentStep } from './first-content-step.ts'
import { keepRevisions } from './keep-revisions.ts'
import { openLiveDocConnection } from './live-doc-connection.ts'
import { liveDocUrl } from './live-doc-url.ts'
import { findUnsentDocs, noteUnsentDoc, returnAtSessionEnd } from './unsent-docs.ts'

export type Viewer = { readonly id: string; readonly name: string }
export type OpenedDoc = ReturnType<typeof openLiveDoc>

type OpenLiveDocProps = {
  readonly element: HTMLElement
  readonly className?: string
  readonly record: Pick<Output, 'projectId' | 'id' | 'title'>
  readonly viewer: Viewer
  readonly persistence?: LiveRecordsStore
  /** Keeps the text as a revision, and answers whether that worked. */
  readonly keep: (text: string) => Promise<boolean>
}

/** Korean leaves the last syllable open for as long as its writer only reads. It can be ended as it stands. */
const HANGUL = /\p{Script=Hangul}/u
const SYLLABLE_MS = 3000
/** Other words have yet to be converted, and would have to be typed anew. */
const WORD_MS = 15_000

/** Opens a document for writing together. It stays open until it is closed. */
export function openLiveDoc({ element, className = '', record, viewer, persistence, keep }: OpenLiveDocProps) {
  const { projectId, id, title } = record
  /** While an input method composes a word, a change beside it would end it, or double its letters. */
  const waiting: (() => void)[] = []
  let composing: ReturnType<typeof setTimeout> | undefined
  const takeWaiting = () => {
    composing = undefined
    if (waiting.length > 0 && editor.view.composing) endWord(editor.view)
    while (waiting.length > 0) {
      readCursor()
      waiting.shift()?.()
    }
  }
  const takeSoon = (ms: number) => {
    clearTimeout(composing)
    composing = setTimeout(takeWaiting, ms)
  }
  const compose = (_: EditorView, { data }: CompositionEvent) => takeSoon(HANGUL.test(data) ? SYLLABLE_MS : WORD_MS)
  const endComposing = () => takeSoon(0) // the editor reads the word first
  const connection = openLiveDocConnection({
    url: liveDocUrl(projectId, id),
    docKey: `${projectId}:${id}`,
    persistence,
    initialUser: { ...viewer, color: randomColor() },
    initialCanWrite: true,
    takeIn(take) {
      waiting.push(take)
      if (composing === undefined) takeWaiting()
    },
  })
  const { doc, getSnapshot } = connection
  const fragment = doc.getXmlFragment('default')
  let stored: string | undefined
  let canEdit = false
  let isFilled = false
  let stopGivingText: (() => void) | undefined
  const mayWrite = () => canEdit && getSnapshot().canWrite

  const editor = new Editor({
    element,
    editable: false,
    enablePasteRules: false, // code is full of what Markdown takes for marks
    extensions: [
      ...documentExtensions.map(known => (known.name === 'image' ? openImage : known)),
      looks,
      steadyCursor,
      Collaboration.configure({ document: doc }),
      CollaborationCaret.configure({ provider: connection, user: getSnapshot().self, render: collaboratorCaret }),
    ],
    editorProps: {
      attributes: { role: 'textbox', 'aria-multiline': 'true', 'aria-label': title, class: className },
      handleDOMEvents: {
        beforeinput: (_, event) => travel(event),
        compositionstart: compose,
        compositionupdate: compose,
        compositionend: endComposing,
        blur: endComposing,
      },
      handlePaste: (_, { clipboardData }) => refusePicture(clipboardData),
      handleDrop: (_, { dataTransfer }) => refusePicture(dataTransfer),
      clipboardTextSerializer: ({ content }) => content.content.map(copiedText).join('\n\n'),
    },
  })
  /** The context menu's Undo and Redo reach the browser's history, which knows nothing of what others wrote. */
  function travel(event: InputEvent): boolean {
    const step = undoInput(event)
    if (!step) return false
    if (event.defaultPrevented) return true // the editor asks twice
    event.preventDefault()
    return editor.commands[step]()
  }
  const read = () => toMarkdown(editor.getJSON())
  const revisions = keepRevisions({
    read,
    send: keep,
    canSend: () => getSnapshot().status === 'synced' && mayWrite(),
  })

  editor.on('transaction', ({ transaction }) => {
    if (transaction.docChanged && editor.isEditable) revisions.changed()
  })
  let isWritten = false
  let isUnsent = false
  const noteUnsent = () => {
    const { delivered, refused } = getSnapshot()
    const isMissing = !delivered || refused
    if (isMissing === isUnsent || (isMissing && !isWritten)) return
    isUnsent = isMissing
    noteUnsentDoc(record, isUnsent)
  }
  doc.on('afterTransaction', ({ origin }: Transaction) => {
    if (origin !== ySyncPluginKey) return
    isWritten = true
    noteUnsent()
  })

  function follow() {
    const { caughtUp, seeded, status } = getSnapshot()
    if (!isFilled) {
      const step = firstContentStep({ isEmpty: fragment.length === 0, caughtUp, seeded, stored, mayWrite: mayWrite() })
      isFilled = step !== 'wait'
      if (step === 'seed' && stored !== undefined) seedMarkdown(doc, stored)
    }
    // Before its text is there, a document would take what is typed for all that it holds.
    const isEditable = isFilled && mayWrite()
    if (isEditable) stopGivingText ??= giveLinesText(doc)
    if (editor.isEditable !== isEditable) editor.setEditable(isEditable)
    if (isEditable) element.dataset.writesTo = textIn(projectId, id)
    if (status === 'synced') revisions.resume()
    noteUnsent()
  }
  const followFilling = () => {
    if (!isFilled) follow()
  }
  const stopFollowing = connection.subscribe(follow)
  // Who signs out is refused first.
  const stopReturning = returnAtSessionEnd(record, read, () => !getSnapshot().delivered)
  doc.on('update', followFilling)
  connection.connect()

  return {
    editor,
    connection,
    revisions,
    setCanEdit(can: boolean) {
      canEdit = can
      follow()
    },
    /** What the newest revision says. */
    setStored(text: string) {
      stored = text
      revisions.begin(normalMarkdown(text))
      follow()
    },
    /** Changes the Markdown of all that it shows. The user's caret stays where it is. */
    write(change: (now: string) => string) {
      if (!editor.isEditable) throw new Error('Nobody can write in this document now.')
      writeContent(doc, contentOf(change(read())))
    },
    close() {
      revisions.stop()
      stopGivingText?.()
      stopFollowing()
      stopReturning()
      doc.off('update', followFilling)
      editor.destroy()
      void connection.destroy().then(findUnsentDocs)
    },
  }
}

/** What lies on the web or in the application. Others can't open a file of this computer, or a part of a letter. */
const OPEN_IMAGE = 'img[src^="http" i], img[src]:not([src*=":"])'
const openImage = Image.extend({ parseHTML: () => [{ tag: OPEN_IMAGE }] })

/** One that comes with its address on the web is no file. The words around others are pasted. */
function refusePicture(data: DataTransfer | null): boolean {
  const { images } = new DOMParser().parseFromString(data?.getData('text/html') ?? '', 'text/html')
  const isMissing = Array.from(images).some(image => !image.matches(OPEN_IMAGE))
  if (images.length > 0 && !isMissing) return false
  if (refuseFiles(data, 'a document')) return true
  if (isMissing) defaultToaster.error('Only text can be added to a document')
  return false
}

/**
 * Lets the editor see where the cursor is now. Browsers tell of a press of Home a moment later, and what comes from others
 * in between would put the cursor back.
 */
const readCursor = () => void document.dispatchEvent(new Event('selectionchange'))

/** The browser ends a word where the focus leaves it. */
function endWord(view: EditorView) {
  if (!view.hasFocus()) return
  view.dom.blur()
  view.focus()
}

const steadyCursor = Extension.create({
  name: 'steadyCursor',
  dispatchTransaction({ transaction, next }) {
    if (transaction.getMeta(yCursorPluginKey)) {
      // Others' carets, drawn anew beside a word that is being composed, end it.
      if (this.editor.view.composing) return
      readCursor()
      const { doc, selection } = this.editor.state
      if (doc.eq(transaction.doc)) transaction.setSelection(selection)
    }
    // What others do doesn't decide whether the next word is bold.
    const isOthers = transaction.getMeta(yCursorPluginKey) ?? transaction.getMeta(ySyncPluginKey)?.isChangeOrigin
    if (isOthers) transaction.setStoredMarks(this.editor.state.storedMarks)
    next(transaction)
  },
})

/** Lines of one list or table stand together. */
function copiedText(node: ProseMirrorNode): string {
  if (node.inlineContent)
    return node.textBetween(0, node.content.size, '\n', ({ type }) => (type.name === 'hardBreak' ? '\n' : ''))
  return node.children.map(copiedText).join(node.type.name === 'tableRow' ? '\t' : '\n')
}

type Names = Readonly<Record<string, string | undefined>>
const classes: Names = mwMarkdownClasses
const looked = (types: readonly string[], classOf: (attributes: Names) => string | undefined) => ({
  types: [...types],
  attributes: {
    look: {
      default: null,
      parseHTML: () => null,
      renderHTML: (given: Names) => ({ class: classOf(given), dir: 'auto' }),
    },
  },
})

const styles = stylex.create({
  tasks: { display: 'grid', gap: spaceTokens.size1, listStyleType: 'none', margin: 0, padding: 0 },
  task: { display: 'flex', gap: spaceTokens.size2 },
})
const { className: tasks } = stylex.props(styles.tasks)
const { className: task } = stylex.props(styles.task)

/** Gives a document the looks of messages. They aren't part of what is shared. */
const looks = Extension.create({
  name: 'looks',
  addGlobalAttributes: () => [
    looked(['heading'], ({ level }) => classes[`h${level}`]),
    ...Object.entries({
      paragraph: 'p',
      bulletList: 'ul',
      orderedList: 'ol',
      listItem: 'li',
      codeBlock: 'pre',
      blockquote: 'blockquote',
      horizontalRule: 'hr',
      image: 'img',
      table: 'table',
      tableHeader: 'th',
      tableCell: 'td',
      code: 'code',
      link: 'a',
    }).map(([type, tag]) => looked([type], () => classes[tag])),
    looked(['taskList'], () => tasks),
    looked(['taskItem'], () => task),
  ],
})
