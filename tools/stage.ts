/** Runs one step of a command and says what it does and how long it took. */
export async function stage<Result>(name: string, work: () => Promise<Result> | Result): Promise<Result> {
  const begin = performance.now()
  const result = await work()
  console.log(`${name.padEnd(36)}${((performance.now() - begin) / 1000).toFixed(1)} s`)
  return result
}
