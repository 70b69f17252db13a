import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import { ButtonRoot } from './button-root.tsx'

const rows = Array.from({ length: 1000 }, (_, index) => `Button ${index}`)
const handle = () => {}

const kitButtons = () =>
  rows.map(label => (
    <ButtonRoot key={label} className="button" onClick={handle}>
      {label}
    </ButtonRoot>
  ))
const plainButtons = () =>
  rows.map(label => (
    <button
      key={label}
      type="button"
      data-slot="button"
      className="button"
      onClick={handle}
      onKeyDown={handle}
      onKeyUp={handle}
    >
      {label}
    </button>
  ))

function mount(buttons: () => React.ReactNode) {
  const host = document.body.appendChild(document.createElement('div'))
  const root = createRoot(host)
  flushSync(() => root.render(<div>{buttons()}</div>))
  flushSync(() => root.unmount())
  host.remove()
}

// What counts is a page that is in use: by then the engine has compiled what shows a button. Components are cleared away
// at the end of a turn.
for (let round = 0; round < 40; round++) {
  mount(kitButtons)
  mount(plainButtons)
  await Promise.resolve()
}

export const benches = [
  {
    name: 'mounting 1,000 buttons of the kit',
    atMost: 2,
    run: () => mount(kitButtons),
    baseline: () => mount(plainButtons),
  },
]
