import { expect, it } from 'vitest'
import type { CommandName } from '#core/command-types.ts'
import type { Contract } from '#core/contract.ts'
import { validateNow } from '#core/schema.ts'

type Inputs = { readonly takes?: readonly unknown[]; readonly refuses: readonly unknown[] }

/** Tries inputs at the limits of a contract and just over them, and its own examples. */
export function testContract<C extends Contract>(
  contract: C,
  inputs: { readonly [Name in CommandName<C>]?: Inputs },
): void {
  const accepts = (command: string, input: unknown) => {
    const schema = contract.commands[command]?.input
    return !schema || validateNow(schema, input).ok
  }

  it('gives examples that its commands take', () => {
    const wrong = Object.entries(contract.commands).filter(([name, { example }]) => !accepts(name, example))
    expect(wrong.map(([name]) => name)).toEqual([])
  })

  it.each(Object.entries<Inputs | undefined>(inputs))('keeps the limits of %s', (command, cases) => {
    for (const input of cases?.takes ?? []) expect(accepts(command, input), JSON.stringify(input)).toBe(true)
    for (const input of cases?.refuses ?? []) expect(accepts(command, input), JSON.stringify(input)).toBe(false)
  })
}
