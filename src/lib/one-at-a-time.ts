const underWay = new Map<string, Promise<void>>()

/** Runs what the name stands for once, however often it is asked for until that ends. */
export function oneAtATime(name: string, run: () => Promise<void>): Promise<void> {
  const known = underWay.get(name)
  if (known) return known
  const running = run().finally(() => underWay.delete(name))
  underWay.set(name, running)
  return running
}
