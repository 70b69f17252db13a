import { Button } from '#design/button/button.tsx'
import { MwStack } from '#design/layout/stacks.tsx'
import { GifPicker, GifPickerContent } from './gif-picker.tsx'
import type { GifItem } from './gif-provider.ts'
import { GifPopover } from './gif-popover.tsx'
import { GifResults } from './gif-results.tsx'
import type { GifSearch, GifSearchState, ShownGifs } from './gif-search.ts'

const nothing = () => {}
const providers = (['klipy', 'giphy'] as const).map(id => ({
  id,
  placeholder: `Search ${id.toUpperCase()}`,
  search: async () => ({ kind: 'unreachable' }) as const,
  popular: async () => ({ kind: 'unreachable' }) as const,
  play: async () => ({ kind: 'unreachable' }) as const,
}))

const picture = (hue: number) =>
  `data:image/svg+xml,${encodeURIComponent(`<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 9 9"><rect width="9" height="9" fill="hsl(${hue} 50% 60%)"/><circle cx="5" cy="5" r="2" fill="#fff6"/></svg>`)}`

const gifs: readonly GifItem[] = ['A cat that waves', 'Dancing', 'Thumbs up', 'Rain', 'Yes', 'Ship it', 'Wow'].map(
  (title, index) => {
    const src = picture(index * 50)
    return { id: title, title, width: 200, height: 110 + ((index * 53) % 120), src, still: src }
  },
)

const stateOf = (shown: ShownGifs, other: Partial<GifSearchState> = {}): GifSearchState => ({
  provider: 'klipy',
  word: '',
  popular: true,
  shown,
  otherLimited: false,
  ...other,
})

const search = (state: GifSearchState): GifSearch => ({
  providers,
  subscribe: () => nothing,
  snapshot: () => state,
  type: nothing,
  switchTo: nothing,
  more: nothing,
  retry: nothing,
  open: nothing,
  close: nothing,
})

const results = (state: GifSearchState) => (
  <GifPicker onGifSelect={nothing} style={{ width: 352 }}>
    <GifPickerContent style={{ height: 160 }}>
      <GifResults state={state} search={search(state)} />
    </GifPickerContent>
  </GifPicker>
)

const ready = stateOf({ kind: 'ready', items: gifs, more: false, loadingMore: false })
const backAt = new Date(2026, 4, 1, 15, 5).getTime()

export const examples = {
  'without results': (
    <MwStack gap={2}>
      {results(stateOf({ kind: 'empty' }, { popular: false, word: 'qwrtz' }))}
      {results(stateOf({ kind: 'limit', backAt }))}
      {results(stateOf({ kind: 'limit' }, { otherLimited: true, provider: 'giphy' }))}
      {results(stateOf({ kind: 'unreachable' }))}
    </MwStack>
  ),
}

export const coveringExamples = {
  open: (
    <div style={{ paddingBlockStart: 560 }}>
      <GifPopover open search={search(ready)} onPick={nothing} align="start">
        <Button>Add a GIF</Button>
      </GifPopover>
    </div>
  ),
  loading: (
    <div style={{ paddingBlockStart: 560 }}>
      <GifPopover open search={search(stateOf({ kind: 'loading' }))} onPick={nothing} align="start">
        <Button>Add a GIF</Button>
      </GifPopover>
    </div>
  ),
}
