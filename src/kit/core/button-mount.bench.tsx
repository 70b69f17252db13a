import { flushSync } from 'react-dom'
import { createRoot, type Root } from 'react-dom/client'
import { bindParts } from './bind-parts.ts'
import { defineComponent } from './define-component.ts'

/** What a button needs of the core: state from options, attributes, a press and key handlers, a setup of the element. */
const button = defineComponent({
  name: 'button',
  options: { disabled: 'boolean', type: 'string' },
  state: options => ({
    disabled: options.disabled ?? false,
    type: options.type ?? 'button',
    pending: false,
    element: 'unknown',
  }),
  sync: options => ({ disabled: options.disabled ?? false, type: options.type ?? 'button' }),
  api: ({ store }) => ({ press: () => store.set({ pending: true }) }),
  slots: define => ({
    root: define({
      state: state => ({ disabled: state.disabled, pending: state.pending }),
      attrs: state => ({
        type: state.type,
        disabled: state.disabled ? '' : null,
        'aria-busy': state.pending ? 'true' : null,
        'data-disabled': state.disabled ? '' : null,
      }),
      press: view => view.api.press(),
      on: { keydown: () => {}, keyup: () => {} },
      bind: (element, part) => part.store.set({ element: element.localName }),
    }),
  }),
})
const Button = bindParts(button, { root: 'button' }).Root

const rows = Array.from({ length: 1000 }, (_, index) => index)
const handle = () => {}

const kitButtons = () =>
  rows.map(row => <Button key={row} className="button" onClick={handle}>{`Button ${row}`}</Button>)
const plainButtons = () =>
  rows.map(row => (
    <button
      key={row}
      type="button"
      data-slot="button"
      className="button"
      onClick={handle}
      onKeyDown={handle}
      onKeyUp={handle}
    >
      {`Button ${row}`}
    </button>
  ))

function mount(buttons: () => React.ReactNode) {
  const host = document.body.appendChild(document.createElement('div'))
  const root: Root = createRoot(host)
  flushSync(() => root.render(<div>{buttons()}</div>))
  flushSync(() => root.unmount())
  host.remove()
}

// What counts is a page that is in use: by then the engine has compiled what shows a button.
for (let round = 0; round < 40; round++) {
  mount(kitButtons)
  mount(plainButtons)
}

export const benches = [
  {
    name: 'what the core costs 1,000 buttons',
    atMost: 2,
    run: () => mount(kitButtons),
    baseline: () => mount(plainButtons),
  },
]
