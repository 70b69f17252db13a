import { type RefObject, useEffect, useMemo, useState } from 'react'
import { Badge } from '#design/indicators/badge.tsx'
import { MwRow, MwStack } from '#design/layout/stacks.tsx'
import { Meta, MutedText, PageTitle } from '#design/type/text.tsx'
import type { GuideFile } from '../record/guide-file.ts'
import type { LandedRecord } from '../record/landed-record.ts'
import type { ReadingGuide } from '../record/reading-guide.ts'
import type { changeVerdict } from './change-verdict.ts'
import { GuideChapterSection } from './guide-chapter-section.tsx'

/** So many lines are drawn at once: they fill more than a screen. */
const EAGER_LINES = 150

type GuideTabProps = {
  readonly record: LandedRecord
  readonly guide: ReadingGuide
  readonly author: string
  readonly age: string
  readonly verdict: ReturnType<typeof changeVerdict>
  readonly regionRef: RefObject<HTMLDivElement | null>
}

export function GuideTab({ record, guide, author, age, verdict, regionRef }: GuideTabProps) {
  const { activeFileId, collapsed, setActiveFileId, toggle } = useReadingPlace(guide)
  const eager = useMemo(() => firstFiles(guide.chapters.flatMap(({ files }) => files)), [guide])
  useEffect(() => {
    const region = regionRef.current
    return region ? followReading(region, setActiveFileId) : undefined
  }, [regionRef, guide, collapsed, setActiveFileId])

  const jump = (fileId: string) => {
    setActiveFileId(fileId)
    const block = document.getElementById(fileId)
    block?.scrollIntoView({ block: 'start' })
    block?.focus({ preventScroll: true })
  }
  return (
    <MwStack gap={8}>
      <MwStack gap={2}>
        <PageTitle>{record.title}</PageTitle>
        <MwRow gap={2}>
          <Badge variant={verdict.badge}>{verdict.words}</Badge>
          <Meta>
            By {author} · {age} ago
          </Meta>
          {record.revision && <MutedText variant="code">· {record.revision.slice(0, 12)}</MutedText>}
        </MwRow>
      </MwStack>
      {guide.chapters.map(chapter => (
        <GuideChapterSection
          key={chapter.id}
          chapter={chapter}
          activeFileId={activeFileId}
          collapsed={collapsed}
          eager={eager}
          onToggle={toggle}
          onJump={jump}
        />
      ))}
    </MwStack>
  )
}

/** The file that is being read, and those that are put away. */
function useReadingPlace(guide: ReadingGuide) {
  const [activeFileId, setActiveFileId] = useState(guide.files[0]?.id)
  const [collapsed, setCollapsed] = useState<ReadonlySet<string>>(new Set<string>())
  const toggle = useMemo(
    () => (fileId: string) =>
      setCollapsed(before => {
        const after = new Set(before)
        if (!after.delete(fileId)) after.add(fileId)
        return after
      }),
    [],
  )
  return { activeFileId, setActiveFileId, collapsed, toggle }
}

/** Tells which file stands in the upper part of the region, where people read. */
function followReading(region: HTMLElement, onFile: (fileId: string) => void) {
  if (!('IntersectionObserver' in window)) return undefined
  const observer = new IntersectionObserver(
    entries => {
      const read = entries.find(({ isIntersecting }) => isIntersecting)?.target
      const fileId = read?.getAttribute('data-guide-file')
      if (fileId) onFile(fileId)
    },
    { root: region, rootMargin: '-10% 0% -70% 0%', threshold: 0 },
  )
  for (const block of region.querySelectorAll('[data-guide-file]')) observer.observe(block)
  return () => observer.disconnect()
}

function firstFiles(files: readonly GuideFile[]): ReadonlySet<string> {
  const first = new Set<string>()
  let lines = 0
  for (const { id, hunks } of files) {
    if (lines > EAGER_LINES) break
    first.add(id)
    lines += hunks.reduce((sum, hunk) => sum + hunk.lines.length, 0)
  }
  return first
}
