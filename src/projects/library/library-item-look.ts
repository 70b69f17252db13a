import type { IconName } from '#design/icons/icon.tsx'
import type { Output } from '#modules/output/data.ts'
import { formatWhen } from '#src/lib/time/format-when.ts'

const kinds: Readonly<Record<Output['kind'], { readonly word: string; readonly icon: IconName }>> = {
  doc: { word: 'Doc', icon: 'notes' },
  file: { word: 'File', icon: 'file' },
  page: { word: 'Page', icon: 'fileText' },
  link: { word: 'Link', icon: 'link' },
}

type LibraryItemLook = {
  readonly icon: IconName
  readonly kind: string
  readonly title: string
  /** Such as "Doc · v3 · 12 KB · 3:05 PM". */
  readonly detail: string
}

export const isLiveEditable = ({ kind }: Pick<Output, 'kind'>): boolean => kind === 'doc' || kind === 'page'

export function libraryItemLook(output: Output, now: Date, timeZone?: string): LibraryItemLook {
  const { kind, title, url = '', size, version, createdAt, updatedAt } = output
  const { word, icon } = kinds[kind]
  const isEditable = isLiveEditable(output)
  const facts =
    kind === 'link'
      ? [linkHost(url)]
      : [word, isEditable && version > 1 && `v${version}`, size !== undefined && librarySizeText(size)]
  const { label } = formatWhen(isEditable ? updatedAt : createdAt, now, timeZone)
  return { icon, kind: word, title, detail: [...facts, label].filter(Boolean).join(' · ') }
}

/** In powers of 1000, as people count files that they made. */
export function librarySizeText(bytes: number): string {
  if (bytes < 1000) return `${bytes} B`
  const kilobytes = bytes / 1000
  const text = kilobytes < 9.95 ? kilobytes.toFixed(1) : String(Math.round(kilobytes))
  return Number(text) < 1000 ? `${text} KB` : `${(kilobytes / 1000).toFixed(1)} MB`
}

/** Without the rest of the address. */
export const linkHost = (address: string): string => URL.parse(address)?.host || address
