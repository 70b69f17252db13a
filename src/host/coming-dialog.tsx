import { useLayoutEffect, useRef } from 'react'
import { holdForDialog } from './arrival.ts'

/** Stands for a dialog, or the field in it, that is still coming, and keeps what is written for it meanwhile. */
export function ComingDialog() {
  const ref = useRef<HTMLSpanElement>(null)
  useLayoutEffect(() => holdForDialog(ref.current), [])
  return <span ref={ref} hidden />
}
