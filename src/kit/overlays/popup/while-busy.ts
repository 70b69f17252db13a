const busy = new Set<Element>()

/**
 * Marks the triggers until the work has ended: popups that it opens from them leave the focus and the page alone. An
 * agent reads a closed menu this way.
 */
export async function whileBusy<T>(elements: readonly Element[], work: () => Promise<T>): Promise<T> {
  const own = elements.filter(element => !busy.has(element))
  own.forEach(element => busy.add(element))
  try {
    return await work()
  } finally {
    own.forEach(element => busy.delete(element))
  }
}

export const isBusy = (element: Element): boolean => busy.has(element)
