import { registerPopupElement } from '#kit/behaviours/popup-elements.ts'
import { queueFlush } from '#kit/core/state/flush-queue.ts'
import { whenIdle } from '#kit/core/state/later.ts'
import type { PopupBinding } from './popup-controller-options.ts'
import type { PopupInternal } from './popup-internal.ts'
import type { PopupPresentation } from './popup-state.ts'
import { type SheetEngine, sheets } from './sheet-engine.ts'

const SMALL_TOUCH_SCREEN = '(max-width: 640px) and (pointer: coarse)'

/** How a popup is shown: as a sheet when the page wants that, or leaves it to the screen; else as usual. */
export function choosePresentation(option: string | undefined, usual: PopupPresentation): PopupPresentation {
  const wantsSheet = option === 'sheet' || (option === 'auto' && matches(SMALL_TOUCH_SCREEN))
  return wantsSheet ? 'sheet' : usual
}

const matches = (query: string) => typeof matchMedia === 'function' && matchMedia(query).matches

export function popupPresentation(popup: PopupInternal) {
  const { store, preset, rules } = popup
  const usual = preset.behavior === 'dialog' ? 'dialog' : 'popover'
  const option = () => (rules.presentation ? rules.presentation() : popup.options().presentation)
  const resolve = () => store.set({ presentation: choosePresentation(option(), usual) })
  const giveUp = () => {
    store.set({ presentation: usual })
    popup.deriveModal()
  }

  const given = option()
  store.set({ presentation: given === 'sheet' ? choosePresentation(given, usual) : usual })
  if (given === 'sheet' || (given === 'auto' && matches('(pointer: coarse)'))) whenIdle(() => void prepareSheets())

  return {
    /** Decides anew, as the popup opens. */
    resolve,
    bind: (content: HTMLElement, binding: PopupBinding): (() => void) => {
      if (given === 'auto' && popup.popup.opener === 'initial') queueFlush(resolve)
      if (store.get().presentation !== 'sheet') return popup.popup.bind(content, binding)
      return bindSheet(popup, content, binding, giveUp)
    },
  }
}
export type Presentation = ReturnType<typeof popupPresentation>

const prepareSheets = async () => (await loadEngine())?.prepareVariables()

async function loadEngine(): Promise<SheetEngine | undefined> {
  try {
    return await sheets.load()
  } catch {
    // The popup then opens as usual.
    return undefined
  }
}

/** Keeps the content hidden until the engine is there. */
function bindSheet(popup: PopupInternal, content: HTMLElement, binding: PopupBinding, giveUp: () => void): () => void {
  const hide = () => {
    if (!content.hidden) content.hidden = true
  }
  const observer = new MutationObserver(hide)
  const unregister = registerPopupElement(content)
  let unbind: (() => void) | undefined
  const stopWaiting = () => {
    observer.disconnect()
    unregister()
  }
  hide()
  observer.observe(content, { attributeFilter: ['hidden'] })
  void loadEngine().then(engine => {
    if (unbind) return
    stopWaiting()
    if (!engine) giveUp()
    const bound = engine
      ? engine.presentSheet(content, popup.popup, { ...popup.dismissal?.sheet, ...binding })
      : popup.popup.bind(content, binding)
    unbind = bound ?? (() => {})
  })
  return () => {
    if (!unbind) stopWaiting()
    unbind?.()
    unbind = () => {}
  }
}
