type Findable = {
  readonly shown: () => boolean
  /** Whether the browser's search may find what is hidden. */
  readonly findable: () => boolean
  /** Shows the element, in which the browser has found something. */
  readonly reveal: (event: Event) => void
}
/** Ends the watch when it is called. */
export type FindableWatch = (() => void) & { readonly check: () => void }

/** Whether the browser tells when its search finds something hidden. */
export const supportsFindInPage = (): boolean => typeof document !== 'undefined' && 'onbeforematch' in document.body

/** The `hidden` of a panel: nothing while it is shown. */
export const panelHiddenAttrs = (shown: boolean, findable: boolean) => ({
  hidden: shown ? null : findable && supportsFindInPage() ? 'until-found' : '',
})

/** Lets the browser's search find what a closed panel holds, and open it. */
export function watchFindable(element: HTMLElement, { shown, findable, reveal }: Findable): FindableWatch {
  const check = () => {
    if (shown()) return
    const { hidden } = panelHiddenAttrs(false, findable())
    const isFindable = element.getAttribute('hidden') === 'until-found'
    // React writes only an empty value.
    if (hidden !== null && isFindable !== (hidden === 'until-found')) element.setAttribute('hidden', hidden)
  }
  const observer = new MutationObserver(check)
  check()
  observer.observe(element, { attributeFilter: ['hidden'] })
  element.addEventListener('beforematch', reveal)
  return Object.assign(
    () => {
      observer.disconnect()
      element.removeEventListener('beforematch', reveal)
    },
    { check },
  )
}
