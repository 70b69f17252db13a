/** Steps at once, then again and again while the step says so. The result ends that. */
export function repeatWhileHeld(step: () => boolean, { delay = 400, interval = 60 } = {}): () => void {
  let timer: ReturnType<typeof setTimeout> | undefined
  let isOver = false
  const repeat = (wait: number) => {
    if (step() && !isOver) timer = setTimeout(repeat, wait, interval)
  }
  repeat(delay)
  return () => {
    isOver = true
    clearTimeout(timer)
  }
}
