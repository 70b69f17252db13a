import { useLayoutEffect } from 'react'
import { holdForDialog } from './arrival.ts'

/** Stands for a dialog, or the field in it, that is still coming, and keeps what is written for it meanwhile. */
export function ComingDialog() {
  useLayoutEffect(holdForDialog, [])
  return null
}
