type Values = Readonly<Record<string, string | null>>

/** Writes attributes and inline styles, each only when its value changed since the last write; null takes it away. */
export class ElementWriter {
  readonly element: HTMLElement
  readonly #written = new Map<string, string | null>()

  constructor(element: HTMLElement) {
    this.element = element
  }

  setAttributes(values: Values) {
    for (const [name, value] of this.#changes(values)) {
      if (value === null) this.element.removeAttribute(name)
      else this.element.setAttribute(name, value)
    }
  }

  setStyles(values: Values) {
    for (const [name, value] of this.#changes(values)) this.element.style.setProperty(name, value)
  }

  /** Writes everything again next time. */
  forget() {
    this.#written.clear()
  }

  /** Attributes and styles have no names in common here. */
  #changes(values: Values) {
    const changes = Object.entries(values).filter(([name, value]) => this.#written.get(name) !== value)
    for (const [name, value] of changes) this.#written.set(name, value)
    return changes
  }
}
