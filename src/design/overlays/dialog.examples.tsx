import type { ReactNode } from 'react'
import {
  AlertDialogClose,
  AlertDialogRoot,
  AlertDialogTrigger,
  DialogClose,
  DialogRoot,
  DialogTrigger,
} from '#kit/overlays/dialog/dialog-parts.tsx'
import { Button } from '../button/button.tsx'
import { Text } from '../type/text.tsx'
import {
  MwAlertDialogContent,
  MwAlertDialogDescription,
  MwAlertDialogFooter,
  MwAlertDialogHeader,
  MwAlertDialogTitle,
} from './alert-dialog.tsx'
import {
  MwDialogBar,
  MwDialogBody,
  MwDialogDescription,
  MwDialogFooter,
  MwDialogHeader,
  MwDialogTitle,
} from './dialog-parts.tsx'
import { MwDialogContent } from './dialog.tsx'

const header = (
  <MwDialogHeader>
    <MwDialogTitle>Who can see this channel</MwDialogTitle>
    <MwDialogDescription>Only members of the chosen roles can open it.</MwDialogDescription>
  </MwDialogHeader>
)

const footer = (
  <MwDialogFooter>
    <DialogClose render={<Button variant="outline" />}>Cancel</DialogClose>
    <DialogClose render={<Button />}>Save</DialogClose>
  </MwDialogFooter>
)

const paragraphs = (count: number) =>
  Array.from({ length: count }, (_, index) => (
    <Text as="p" key={index}>
      Paragraph {index + 1}
    </Text>
  ))

const plain = (
  <MwDialogContent>
    {header}
    {footer}
  </MwDialogContent>
)

const question = (
  <MwAlertDialogContent>
    <MwAlertDialogHeader>
      <MwAlertDialogTitle>Delete “general”?</MwAlertDialogTitle>
      <MwAlertDialogDescription>All of its messages go with it. This can’t be undone.</MwAlertDialogDescription>
    </MwAlertDialogHeader>
    <MwAlertDialogFooter>
      <AlertDialogClose render={<Button variant="outline" />}>Keep it</AlertDialogClose>
      <AlertDialogClose render={<Button variant="destructive" />}>Delete</AlertDialogClose>
    </MwAlertDialogFooter>
  </MwAlertDialogContent>
)

export const examples = {
  dialog: (
    <DialogRoot>
      <DialogTrigger render={<Button />}>Open</DialogTrigger>
      {plain}
    </DialogRoot>
  ),
  'alert dialog': (
    <AlertDialogRoot>
      <AlertDialogTrigger render={<Button variant="destructive" />}>Delete</AlertDialogTrigger>
      {question}
    </AlertDialogRoot>
  ),
}

const open = (content: ReactNode) => <DialogRoot defaultOpen>{content}</DialogRoot>

export const coveringExamples = {
  medium: open(plain),
  'long and wide': open(
    <MwDialogContent size="wide">
      {header}
      <MwDialogBody tabIndex={0} aria-label="Text">
        {paragraphs(40)}
      </MwDialogBody>
      {footer}
    </MwDialogContent>,
  ),
  'scrolls to its edge': open(
    <MwDialogContent>
      {header}
      <MwDialogBody tabIndex={0} aria-label="Text">
        {paragraphs(40)}
      </MwDialogBody>
    </MwDialogContent>,
  ),
  large: open(
    <MwDialogContent size="large" aria-label="Settings">
      <div style={{ display: 'flex', flexDirection: 'column', flexGrow: 1 }}>
        <MwDialogBar style={{ padding: 16 }}>A bar that leaves room for the button</MwDialogBar>
        <div style={{ padding: 24 }}>Content</div>
      </div>
    </MwDialogContent>,
  ),
  full: open(
    <MwDialogContent size="full" showCloseButton={false} aria-label="Computer">
      <div style={{ padding: 24 }}>Content</div>
    </MwDialogContent>,
  ),
  question: <AlertDialogRoot defaultOpen>{question}</AlertDialogRoot>,
}
