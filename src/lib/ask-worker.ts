/** As long as anybody would wait for a preview. */
const MAX_WAIT_MS = 60_000

type Answer<Result> = { readonly result: Result } | { readonly error: string }

/** Has a file read beside the page, and ends that when it isn't wanted any more or takes too long. */
export function askWorker<Result>(worker: Worker, file: unknown, signal: AbortSignal, transfer: Transferable[] = []) {
  const answer = new Promise<Result>((resolve, reject) => {
    worker.onmessage = ({ data }: MessageEvent<Answer<Result>>) =>
      'error' in data ? reject(new Error(data.error)) : resolve(data.result)
    worker.onerror = event => reject(new Error(event.message))
    const ended = AbortSignal.any([signal, AbortSignal.timeout(MAX_WAIT_MS)])
    ended.addEventListener('abort', () =>
      reject(new Error('This file takes too long to preview. Download it instead.')),
    )
    worker.postMessage(file, transfer)
  })
  return answer.finally(() => worker.terminate())
}

/** The other side: answers each file with what `read` makes of it. */
export function answerWith<Given, Result>(read: (file: Given) => Promise<Result>) {
  self.onmessage = ({ data }: MessageEvent<Given>) =>
    read(data).then(
      result => postMessage({ result }),
      (error: unknown) => postMessage({ error: error instanceof Error ? error.message : '' }),
    )
}
