import { useLayoutEffect, useState, useSyncExternalStore } from 'react'
import { createStickToBottom } from '../stick-to-bottom.ts'
import { createVirtualList, type VirtualItem } from '../virtual-list.ts'

export type LogRow = { readonly key: string; readonly height: number }

/** The row that asks for older ones: it stays where it is when they come. */
export const LOAD_MORE = 'more'

/** A log as screens build it: a virtual list that follows its end, on one scrolling element. */
export function createMessageLog({ findable = false, isListFirst = true, estimate = 64 } = {}) {
  let rows: readonly LogRow[] = []
  const list = createVirtualList({
    count: () => rows.length,
    key: index => rows[index]?.key,
    estimate: () => estimate,
    findable: index => rows[index]?.key,
    overscan: 6,
    scrollMargin: 16,
  })
  const stick = createStickToBottom({ threshold: 4, keepsPlace: false })

  function Log({ rows: given }: { rows: readonly LogRow[] }) {
    const items = useSyncExternalStore(list.subscribe, list.items)
    const size = useSyncExternalStore(list.subscribe, list.size)
    /** The list still knows the rows of the last render, until it is told of others. */
    const heightOf = ({ index, key }: VirtualItem) => [given[index], rows[index]].find(row => row?.key === key)?.height
    useLayoutEffect(() => list.measureDrawn())
    useLayoutEffect(() => {
      rows = given
      list.refresh()
    }, [given])
    useLayoutEffect(() => stick.scrollToBottom(), [])
    const [connect] = useState(() => (element: HTMLElement | null) => {
      if (!element) return undefined
      const connections = [() => list.connect(element, { findable }), () => stick.connect(element)]
      const stops = (isListFirst ? connections : connections.toReversed()).map(start => start())
      return () => stops.forEach(stop => stop())
    })
    return (
      <div ref={connect} data-log="" style={{ position: 'relative', height: 600, width: 300, overflow: 'auto' }}>
        <div style={{ paddingBlock: 16 }}>
          <div style={{ position: 'relative', height: size }}>
            {items.map(item => (
              <div
                key={item.key}
                ref={element => list.measure(item.index, element)}
                data-row={item.key}
                data-found={item.found && ''}
                style={{
                  position: 'absolute',
                  insetInline: 0,
                  transform: `translateY(${item.start}px)`,
                  height: heightOf(item),
                }}
              >
                {item.key}
              </div>
            ))}
          </div>
        </div>
      </div>
    )
  }
  return { list, stick, Log }
}
