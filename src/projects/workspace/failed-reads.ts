import type { FailingSource } from '../set-aside/waiting.ts'

type Reads = {
  readonly failures: readonly FailingSource[]
  /** Of what waits for the viewer. */
  readonly retrying: boolean
  readonly retryThreads: () => void
  readonly retryWaiting: () => Promise<void>
}

type ReadsNotice = { readonly what: string; readonly retrying?: boolean; readonly onRetry: () => void }

/** One notice for all that couldn't be read. `inList` stands in the place of the threads. */
export function failedReads(reads: Reads, inList: boolean): ReadsNotice | undefined {
  const { failures, retrying, retryThreads, retryWaiting } = reads
  const hasFailed = (source: FailingSource) => failures.includes(source)
  if (hasFailed('threads') && hasFailed('waiting')) {
    const onRetry = () => {
      retryThreads()
      void retryWaiting()
    }
    return { what: "the threads and what's waiting on you", retrying, onRetry }
  }
  if (hasFailed('threads')) return { what: inList ? 'the threads' : 'threads', onRetry: retryThreads }
  if (hasFailed('waiting')) return { what: "what's waiting on you", retrying, onRetry: () => void retryWaiting() }
  return undefined
}
