import type { ComponentContext } from '#kit/core/declaring/declaration.ts'
import { createChange } from '#kit/core/state/change.ts'
import { queueFlush } from '#kit/core/state/flush-queue.ts'
import type { AvatarOptions, AvatarState, LoadingStatus } from './avatar.ts'

const REASONS = { idle: 'src-change', loading: 'src-change', loaded: 'image-load', error: 'image-error' } as const

export function createAvatarApi(context: ComponentContext<AvatarOptions, AvatarState>) {
  const { store } = context
  const change = createChange(context)
  let images = 0
  const show = (status: LoadingStatus, event?: Event) =>
    change('loadingStatus', status, { reason: REASONS[status], event })

  const watchImage = (image: HTMLImageElement) => {
    const read = () => {
      const status = statusOf(image)
      // The picture stays while the next one loads.
      if (status !== 'loading' || store.get().loadingStatus !== 'loaded') show(status)
    }
    const onLoad = (event: Event) => show('loaded', event)
    const onError = (event: Event) => show('error', event)
    const observer = new MutationObserver(read)
    observer.observe(image, { attributeFilter: ['src', 'srcset', 'sizes', 'crossorigin'] })
    image.addEventListener('load', onLoad)
    image.addEventListener('error', onError)
    images++
    read()
    return () => {
      observer.disconnect()
      image.removeEventListener('load', onLoad)
      image.removeEventListener('error', onError)
      images--
      queueFlush(() => {
        if (images === 0) show('idle')
      })
    }
  }

  /** Counts from now on how long the fallback waits. */
  const startDelay = () => {
    let timer: ReturnType<typeof setTimeout> | undefined
    let hasStopped = false
    queueFlush(() => {
      const { delay = store.get().fallbackDelay }: { delay?: number } = context.props('fallback')
      if (!hasStopped && delay > 0) timer = setTimeout(() => store.set({ delayElapsed: true }), delay)
    })
    return () => {
      hasStopped = true
      clearTimeout(timer)
    }
  }

  return { internal: { watchImage, startDelay } }
}

function statusOf(image: HTMLImageElement): LoadingStatus {
  if (!image.hasAttribute('src') && !image.hasAttribute('srcset')) return 'error'
  if (!image.complete) return 'loading'
  return image.naturalWidth > 0 ? 'loaded' : 'error'
}
