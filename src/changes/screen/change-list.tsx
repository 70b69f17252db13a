import { type ReactNode, useState } from 'react'
import { MwIcon } from '#design/icons/icon.tsx'
import { PaneTitle } from '../trail/pane-state.tsx'
import { TrailColumn, TrailRow, TrailRowButton, TrailSection, TrailSections } from '../trail/trail-list.tsx'
import type { ChangeClasses } from './classify-changes.ts'

type ChangeListProps = {
  readonly leading?: ReactNode
  readonly classes: ChangeClasses
  readonly selectedId: string
  readonly onSelect: (id: string) => void
  /** A notice above the list. */
  readonly children?: ReactNode
}

export function ChangeList({ leading, classes, selectedId, onSelect, children }: ChangeListProps) {
  const [open, setOpen] = useState({ attention: true, landed: true, verified: true })
  const { attention, landed, verified } = classes
  const section = (key: keyof ChangeClasses) => ({
    count: classes[key].length,
    open: open[key],
    onOpenChange: (next: boolean) => setOpen(before => ({ ...before, [key]: next })),
    children: classes[key].map(({ record, projectName }) => (
      <TrailRow key={record.id}>
        <TrailRowButton
          mark={<MwIcon name={key === 'attention' ? 'alert' : 'commit'} size="small" />}
          title={record.title}
          caption={projectName}
          current={record.id === selectedId}
          onClick={() => onSelect(record.id)}
        />
      </TrailRow>
    )),
  })
  return (
    <TrailColumn>
      <PaneTitle leading={leading} title="Changes" />
      {children}
      <TrailSections aria-label="Landed change groups">
        {attention.length > 0 && (
          <TrailSection label="Needs attention" siblingsOpen={open.landed || open.verified} {...section('attention')} />
        )}
        <TrailSection
          label="Landed on main"
          emptyLabel="No unverified commits"
          siblingsOpen={open.verified && verified.length > 0}
          {...section('landed')}
        />
        <TrailSection
          label="Verified on main"
          emptyLabel="No verified commits yet"
          siblingsOpen={open.landed && landed.length > 0}
          {...section('verified')}
        />
      </TrailSections>
    </TrailColumn>
  )
}
