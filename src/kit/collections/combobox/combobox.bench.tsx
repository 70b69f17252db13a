import { type ReactNode, useState } from 'react'
import { setNativeValue } from '#kit/core/input/native-value.ts'
import { mount, PlainOptions } from '../list-parts/testing/plain-options.tsx'
import { ComboboxContent, ComboboxInput, ComboboxItem, ComboboxRoot } from './combobox-parts.tsx'

const SYLLABLES = ['an', 'be', 'co', 'di', 'el', 'fo', 'ga', 'hi', 'il', 'jo', 'ka', 'lu', 'mo', 'ne', 'or', 'pi', 'ro']
const syllable = (index: number) => SYLLABLES[Math.floor(index) % SYLLABLES.length] ?? ''
const names = Array.from(
  { length: 5000 },
  (_, index) => `${syllable(index)}${syllable(index / 17)}${syllable(index / 289)} ${index}`,
)

const OfData = () => (
  <ComboboxRoot items={names}>
    <ComboboxInput />
  </ComboboxRoot>
)
const OfParts = () => (
  <ComboboxRoot>
    <ComboboxInput />
    <ComboboxContent>
      {names.map(name => (
        <ComboboxItem key={name} value={name}>
          {name}
        </ComboboxItem>
      ))}
    </ComboboxContent>
  </ComboboxRoot>
)

/** The same in plain React: items that the query doesn't leave are hidden, or not there. */
function Plain({ hides = false }: { readonly hides?: boolean }) {
  const [query, setQuery] = useState<string>()
  const matches = (name: string) => name.toLowerCase().includes((query ?? '').toLowerCase())
  return (
    <div>
      <input role="combobox" aria-expanded value={query ?? ''} onChange={event => setQuery(event.target.value)} />
      {query !== undefined &&
        (hides ? (
          <PlainOptions labels={names} isHidden={name => !matches(name)} />
        ) : (
          <PlainOptions labels={names.filter(matches)} />
        ))}
    </div>
  )
}

/** Types three letters into a list that is open, and takes them back. */
function typeInto(element: ReactNode) {
  const host = mount(element)
  return async () => {
    const input = host.querySelector('input')
    for (const text of ['a', 'an', 'ank', '']) {
      if (input) setNativeValue(input, text, { asUser: true })
      await new Promise(resolve => setTimeout(resolve))
    }
  }
}

export const benches = [
  {
    name: 'typing three letters into a combobox of 5,000 item parts',
    atMost: 2,
    run: typeInto(<OfParts />),
    baseline: typeInto(<Plain hides />),
  },
  {
    name: 'typing three letters into a combobox of 5,000 items of data',
    atMost: 2,
    run: typeInto(<OfData />),
    baseline: typeInto(<Plain />),
  },
]
