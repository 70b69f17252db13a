import { useState } from 'react'
import { Button } from '#design/button/button.tsx'
import { MwRow } from '#design/layout/stacks.tsx'
import { MarkButton } from './mark-button.tsx'
import { MarkIcon } from './mark-icon.tsx'
import { markIconKeys } from './mark-icons.ts'
import { MarkPicker } from './mark-picker.tsx'
import { markColors, type PlaceMark } from './place-mark.ts'

const MARKED: PlaceMark = { icon: 'rocket', color: 'teal' }

function Buttons() {
  const [mark, setMark] = useState<PlaceMark | undefined>(MARKED)
  return (
    <MwRow>
      <MarkButton mark={mark} fallback="hash" onChange={setMark} />
      <MarkButton mark={mark} fallback="hash" onChange={setMark} label="Change the thread’s icon" compact />
      <MarkButton mark={mark} fallback="hash" />
    </MwRow>
  )
}

function OpenPicker() {
  const [mark, setMark] = useState<PlaceMark | undefined>(MARKED)
  return (
    <MarkPicker mark={mark} onChange={setMark} open>
      <Button variant="outline">Mark</Button>
    </MarkPicker>
  )
}

export const examples = {
  icons: (
    <MwRow>
      {markIconKeys.map(icon => (
        <MarkIcon key={icon} mark={{ icon }} fallback="hash" />
      ))}
    </MwRow>
  ),
  colors: (
    <MwRow>
      {markColors.map(color => (
        <MarkIcon key={color} mark={{ icon: 'leaf', color }} fallback="hash" />
      ))}
      {markColors.map(color => (
        <MarkIcon key={color} mark={{ color }} fallback="hash" />
      ))}
      <MarkIcon mark={undefined} fallback="hash" />
    </MwRow>
  ),
  buttons: Buttons,
}

export const coveringExamples = {
  'the picker': OpenPicker,
}
