import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import { ButtonRoot } from '#kit/controls/button/button-root.tsx'
import { SwitchRoot } from '#kit/controls/checkbox/checkbox-parts.tsx'
import { InputRoot } from '#kit/text-entry/text-roots.tsx'
import { startAgentLayer } from '../components/agent-layer.ts'
import { Menu } from '../components/testing/kit-page.tsx'
import { AgentPage } from '../finding/agent-page.ts'
import { takeSnapshot } from './take-snapshot.ts'

const ROWS = 500

startAgentLayer()
const host = document.body.appendChild(document.createElement('div'))
const rows = Array.from({ length: ROWS }, (_, index) => (
  <li key={index}>
    <b>Person {index}</b> <span>wrote something</span>
    <ButtonRoot>Reply</ButtonRoot>
    <Menu label="Options" items={{}} />
    <label>
      Note <InputRoot />
    </label>
    <SwitchRoot aria-label="Follow" />
  </li>
))
flushSync(() => createRoot(host).render(<ul>{rows}</ul>))
const page = new AgentPage({})

/** What the browser alone takes to tell what each element is, whether it shows and what it says. */
function readPlainly() {
  let read = 0
  for (const element of host.querySelectorAll<HTMLElement>('*')) {
    const { display } = getComputedStyle(element)
    const isShown = element.checkVisibility({ visibilityProperty: true })
    read += isShown ? display.length + element.textContent.length + element.getAttributeNames().length : 0
  }
  return read
}

export const benches = [
  // On a machine with nothing else to do this is half of the 50 ms that a snapshot may take.
  {
    name: 'a snapshot of 2,000 components',
    atMost: 4,
    run: () => takeSnapshot(page),
    baseline: readPlainly,
  },
]
