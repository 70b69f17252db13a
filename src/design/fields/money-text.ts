import { snapToStep } from '#kit/behaviours/numbers/step-grid.ts'

type Range = { readonly min: number; readonly max: number; readonly step?: number }

/** The amount that somebody wrote, or what to ask them. */
export type ReadMoney = { readonly amount: number } | { readonly question: string }

const AROUND = /[\s$'’]|USD/gi
/** With a point or a comma before the cents, and the other one, if any, between the thousands. */
const AMOUNTS = [/^\d+[.,]?$/, /^\d*[.,]\d{1,2}$/, /^\d{1,3}(,\d{3})+(\.\d{1,2})?$/, /^\d{1,3}(\.\d{3})+(,\d{1,2})?$/]
/** One sign before three digits: thousands to some, and a slip of the cents to others. */
const EITHER = /^(\d{1,3})[.,](\d{2})\d$/

/** Reads dollars, whichever sign stands before the cents. With a step they are whole, and go to the nearest one. */
export function readMoney(text: string, { min, max, step }: Range): ReadMoney {
  const plain = text.replace(AROUND, '')
  const [, whole, cents] = EITHER.exec(plain) ?? []
  if (whole) return { question: `Write ${plain.replace(/\D/g, '')} or ${whole}.${cents}: this could be either.` }
  if (!AMOUNTS.some(amount => amount.test(plain))) return { question: 'Write an amount such as 1234.50.' }
  const amount = Number(plain.replace(/[.,](?=\d{3})/g, '').replace(',', '.'))
  if (amount < min) return { question: `Write at least $${min}.` }
  if (amount > max) return { question: `Write at most $${max}.` }
  if (!step) return { amount }
  return amount % 1 ? { question: 'Write whole dollars.' } : { amount: snapToStep(amount, { min, max, step }) }
}
