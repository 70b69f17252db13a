import { expect, test } from 'vitest'
import { RpcError } from '#frontend/live/rpc-error.ts'
import { channelRecords } from '#modules/channel/records.ts'
import { serverRecords } from '#modules/server/records.ts'
import { render } from '#src/lib/testing/render.tsx'
import { RecordsProvider } from '#src/records/records-binding.tsx'
import { useViewData } from './view-data.ts'

test('what the backend failed to give is asked for again, what it refused is not', async () => {
  const calls: string[] = []
  const client = {
    async call(name: string) {
      calls.push(name)
      if (name === 'channel.list') throw new RpcError('NOT_FOUND', 'No such server', 404)
      if (calls.filter(call => call === name).length === 1) throw new RpcError('INTERNAL', 'Down', 500)
      return { items: [] }
    },
  }
  function Screen() {
    const channels = useViewData(channelRecords, 'list', { serverId: 's1' })
    const servers = useViewData(serverRecords, 'mine', { limit: 100 })
    return `${servers?.items.length} servers, ${channels?.items.length} channels`
  }
  const { host } = render(
    <RecordsProvider client={client}>
      <Screen />
    </RecordsProvider>,
  )
  await expect.poll(() => host.textContent, { timeout: 5000 }).toBe('0 servers, undefined channels')
  expect(calls.toSorted()).toEqual(['channel.list', 'server.mine', 'server.mine'])
})
