const rounded = (value: number) => Math.round(value * 100) / 100

/** Writes a number as a custom property, only when that changes. */
export function writeProperty(element: HTMLElement, name: string, value: number, unit = 'px') {
  const text = `${rounded(value)}${unit}`
  if (element.style.getPropertyValue(name) !== text) element.style.setProperty(name, text)
}
