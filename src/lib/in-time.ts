/** Settles like the work, or fails with the given error when that takes longer. The work itself goes on. */
export async function inTime<Value>(work: Promise<Value>, ms: number, tooLate: Error): Promise<Value> {
  let timer: ReturnType<typeof setTimeout> | undefined
  const end = new Promise<never>((_, reject) => {
    timer = setTimeout(() => reject(tooLate), ms)
  })
  try {
    return await Promise.race([work, end])
  } finally {
    clearTimeout(timer)
  }
}
