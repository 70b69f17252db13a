/** One value for the whole page, whatever number of copies of the kit it has loaded. */
export function pageSingleton<T>(key: string, make: () => T): T {
  const page: Record<symbol, T | undefined> = globalThis as never
  return (page[Symbol.for(key)] ??= make())
}
