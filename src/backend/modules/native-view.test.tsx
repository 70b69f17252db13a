import { expect, test } from 'vitest'
import { serverRecords } from '#modules/server/records.ts'
import { sampleServer } from '#modules/testing/sample-rows.ts'
import { render } from '#src/lib/testing/render.tsx'
import { RecordsProvider } from '#src/records/records-binding.tsx'
import { useNativeView } from './native-view.ts'

test('a view is read once there is something to ask, and again on demand', async () => {
  let reads = 0
  const client = { call: async () => ({ items: [sampleServer(`read ${++reads}`)] }) }
  function Servers({ limit }: { readonly limit: number | null }) {
    const { status, data, refresh } = useNativeView(serverRecords, 'mine', limit === null ? null : { limit })
    return <button onClick={() => void refresh()}>{data?.items[0]?.id ?? status}</button>
  }
  const screen = (limit: number | null) => (
    <RecordsProvider client={client}>
      <Servers limit={limit} />
    </RecordsProvider>
  )
  const { host, rerender } = render(screen(null))
  host.querySelector('button')?.click()
  await Promise.resolve()
  expect([host.textContent, reads]).toEqual(['loading', 0])
  rerender(screen(50))
  await expect.poll(() => host.textContent).toBe('read 1')
  host.querySelector('button')?.click()
  await expect.poll(() => host.textContent).toBe('read 2')
})
