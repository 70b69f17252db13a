import type { Contract } from '#core/contract.ts'

const modules = import.meta.glob<Record<string, unknown>>('../*/contract.ts', { eager: true })
const isContract = (value: unknown): value is Contract =>
  typeof value === 'object' && value !== null && '~realtime' in value

export const allContracts = Object.values(modules).flatMap(module => Object.values(module).filter(isContract))
