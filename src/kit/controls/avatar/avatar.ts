import { defineComponent } from '#kit/core/declaring/define-component.ts'
import { createAvatarApi } from './avatar-api.ts'

export type LoadingStatus = 'idle' | 'loading' | 'loaded' | 'error'
export type AvatarState = { loadingStatus: LoadingStatus; delayElapsed: boolean; fallbackDelay: number }

const options = { onLoadingStatusChange: 'callback', fallbackDelay: 'number' } as const
export type AvatarOptions = typeof options

const partState = ({ loadingStatus }: AvatarState) => ({ loadingStatus })
const statusAttrs = ({ loadingStatus }: AvatarState) => ({ 'data-loading-status': loadingStatus })

/** A hidden element still loads its picture, one that isn't laid out may not. */
const UNSEEN = { 'aria-hidden': 'true', style: 'position:absolute;width:1px;height:1px;opacity:0;pointer-events:none' }

/** A picture, and something else as long as there is none. */
export const avatar = defineComponent({
  name: 'avatar',
  options,
  state: ({ fallbackDelay = 0 }): AvatarState => ({ loadingStatus: 'idle', delayElapsed: false, fallbackDelay }),
  sync: ({ fallbackDelay = 0 }) => ({ fallbackDelay }),
  api: context => createAvatarApi(context),
  slots: define => ({
    root: define({
      state: partState,
      attrs: statusAttrs,
      bind: (_, { api }) => api.internal.startDelay(),
    }),
    image: define({
      state: partState,
      attrs: state => ({ ...statusAttrs(state), ...(state.loadingStatus === 'loaded' ? {} : UNSEEN) }),
      bind: (element, { api }) => (element instanceof HTMLImageElement ? api.internal.watchImage(element) : undefined),
    }),
    fallback: define({
      /** So many milliseconds a picture may take before the fallback shows. */
      props: { delay: 'number' },
      present: (state, { props }) => {
        const isDue = state.delayElapsed || (props.delay ?? state.fallbackDelay) <= 0
        return isDue && state.loadingStatus !== 'loaded'
      },
      state: partState,
      attrs: statusAttrs,
    }),
  }),
  controlled: [],
})
