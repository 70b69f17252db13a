import type { ReactNode } from 'react'
import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import { MessageText } from './message-text.tsx'

const COUNT = 50
const words = (index: number) => `Message ${index}, some words that people say to each other all day.`
const marked = (index: number) =>
  `**Message** ${index} with \`code\`,\n- a list\n- and https://harborloom.example/${index}`

const host = document.body.appendChild(document.createElement('div'))

function draw(element: (index: number) => ReactNode) {
  const root = createRoot(host)
  flushSync(() => root.render(Array.from({ length: COUNT }, (_, index) => element(index))))
  host.getBoundingClientRect()
  root.unmount()
}

export const benches = [
  {
    name: 'drawing 50 messages of plain words',
    atMost: 4,
    run: () => draw(index => <MessageText key={index} text={words(index)} />),
    baseline: () => draw(index => <p key={index}>{words(index)}</p>),
  },
  {
    name: 'drawing 50 messages with marks',
    atMost: 10,
    run: () => draw(index => <MessageText key={index} text={marked(index)} />),
    baseline: () =>
      draw(index => (
        <div key={index}>
          <p>
            <strong>Message</strong> {index} with <code>code</code>,
          </p>
          <ul>
            <li>a list</li>
            <li>
              and <a href="#x">https://harborloom.example/{index}</a>
            </li>
          </ul>
        </div>
      )),
  },
]
