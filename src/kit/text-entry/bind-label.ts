import { createListeners, type Listeners } from '#src/lib/listeners.ts'
import { sortByDocumentOrder } from '#kit/core/parts/document-order.ts'
import { queueFlush } from '#kit/core/state/flush-queue.ts'
import { linkNativeLabels } from '#kit/core/input/native-labels.ts'
import { labelTarget, nativeControl } from './label-target.ts'

const ATTRIBUTES = ['for', 'id', 'role', 'type', 'aria-hidden', 'aria-label', 'aria-labelledby']

/** Names the label's control by it, also when that control comes later or is replaced. */
export function bindLabel(label: HTMLElement): () => void {
  let target: HTMLElement | undefined
  const observer = new MutationObserver(resolve)
  let stopWatching: (() => void) | undefined

  function resolve() {
    const next = labelTarget(label)
    if (next !== target) {
      if (target) detachLabel(target, label)
      target = next
      observer.disconnect()
      for (const element of target ? [label, target] : [label]) {
        observer.observe(element, { attributeFilter: ATTRIBUTES })
      }
    }
    if (target) attachLabel(target, label)
    if (nativeControl(label) && !label.hasAttribute('for')) {
      stopWatching?.()
      stopWatching = undefined
    } else stopWatching ??= onTreeChange(label.getRootNode(), () => isTied() || resolve())
  }

  const isTied = () => (target ?? nativeControl(label))?.isConnected

  observer.observe(label, { attributeFilter: ATTRIBUTES })
  const timer = setTimeout(resolve)
  return () => {
    clearTimeout(timer)
    observer.disconnect()
    stopWatching?.()
    if (target) detachLabel(target, label)
  }
}

type Labelling = { readonly labels: Set<HTMLElement>; stop: () => void }
const labellings = new WeakMap<HTMLElement, Labelling>()

function attachLabel(target: HTMLElement, label: HTMLElement) {
  const labelling = labellings.get(target) ?? { labels: new Set(), stop: () => {} }
  labellings.set(target, labelling)
  labelling.labels.add(label)
  name(target, labelling)
}

function detachLabel(target: HTMLElement, label: HTMLElement) {
  const labelling = labellings.get(target)
  if (!labelling?.labels.delete(label)) return
  name(target, labelling)
  // Once it has taken the name away, nothing is left to do.
  if (labelling.labels.size === 0) queueFlush(labelling.stop)
}

function name(target: HTMLElement, labelling: Labelling) {
  labelling.stop()
  const inOrder = () => sortByDocumentOrder([...labelling.labels].map(el => ({ el }))).map(({ el }) => el)
  labelling.stop = linkNativeLabels(target, inOrder)
}

type TreeWatch = { readonly listeners: Listeners; readonly observer: MutationObserver }
const trees = new WeakMap<Node, TreeWatch>()

/** Calls the listener after elements came or went anywhere below the root. */
function onTreeChange(root: Node, listener: () => void): () => void {
  const watch = trees.get(root) ?? watchTree(root)
  trees.set(root, watch)
  const remove = watch.listeners.add(listener)
  return () => {
    remove()
    if (watch.listeners.count() > 0) return
    watch.observer.disconnect()
    trees.delete(root)
  }
}

function watchTree(root: Node): TreeWatch {
  const listeners = createListeners()
  const observer = new MutationObserver(() => listeners.tell())
  observer.observe(root, { childList: true, subtree: true })
  return { listeners, observer }
}
