/** What the page shows and how. It stands in the page's address. */
export type View = {
  readonly component?: string
  readonly example?: string
  readonly theme?: string
  readonly direction?: string
  readonly text?: string
  readonly motion?: string
  readonly surfaces?: string
  /** Only the examples, without the gallery around them. */
  readonly bare?: string
}

/** The choices of each switch. The first one is what the system says, or the plain one. */
export const SWITCHES = {
  theme: ['system', 'light', 'dark'],
  direction: ['ltr', 'rtl'],
  text: ['100%', '200%'],
  motion: ['full', 'reduced'],
  surfaces: ['translucent', 'opaque'],
} as const

export const readView = (search: string): View => Object.fromEntries(new URLSearchParams(search))

export const addressOf = (view: View) =>
  `?${new URLSearchParams(Object.entries(view).filter(([, value]) => value !== undefined))}`

/** Dresses the page as the application does for a person's preferences. */
export function applyView({ theme, direction, text, motion, surfaces }: View): void {
  const root = document.documentElement
  root.dataset.theme = theme
  root.dir = direction ?? ''
  root.style.fontSize = text ?? ''
  root.classList.toggle('reduce-motion', motion === 'reduced')
  root.dataset.transparency = surfaces
}
