export type ThemeColorDimmer = ReturnType<typeof dimThemeColor>

/** Lets the colour that the browser gives its own frame darken with the page. */
export function dimThemeColor(document: Document, factor: number) {
  const metas = [...document.querySelectorAll<HTMLMetaElement>('meta[name="theme-color"]')]
  const colors = metas.map(meta => ({ meta, content: meta.content, channels: channelsOf(document, meta.content) }))
  let written = 0
  const restore = () => {
    for (const { meta, content } of colors) meta.content = content
  }
  return {
    write: (dim: number) => {
      const loss = Math.round(dim * factor * 100) / 100
      if (loss === written) return
      written = loss
      if (loss === 0) return restore()
      for (const { meta, channels } of colors) {
        const dimmed = channels.map(channel => Math.round(channel * (1 - loss)))
        if (dimmed.length > 0) meta.content = `rgb(${dimmed.join(' ')})`
      }
    },
    restore,
  }
}

/** Red, green and blue of a CSS colour; nothing for one that the browser doesn't give in them. */
function channelsOf(document: Document, color: string): readonly number[] {
  const probe = document.createElement('div')
  probe.hidden = true
  probe.style.color = color
  if (!probe.style.color) return []
  document.body.append(probe)
  const computed = getComputedStyle(probe).color
  probe.remove()
  return computed.startsWith('rgb') ? (computed.match(/[\d.]+/g) ?? []).slice(0, 3).map(Number) : []
}
