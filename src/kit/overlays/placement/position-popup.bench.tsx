import { positionPopup } from './position-popup.ts'

const anchor = document.body.appendChild(document.createElement('button'))
anchor.textContent = 'Anchor'

function makePopup() {
  const popup = document.createElement('div')
  // Most popups fade in.
  popup.style.cssText = 'position: fixed; left: 0; top: 0; transition: opacity 100ms'
  popup.append(
    ...Array.from({ length: 50 }, (_, row) => Object.assign(document.createElement('p'), { textContent: `${row}` })),
  )
  return document.body.appendChild(popup)
}

/** With the layout that follows, as the browser makes it for the next frame. */
function time(place: (popup: HTMLElement) => () => void) {
  for (let round = 0; round < 50; round++) {
    const popup = makePopup()
    const stop = place(popup)
    popup.getBoundingClientRect()
    stop()
    popup.remove()
  }
}

export const benches = [
  {
    name: 'placing a popup, against one layout and two style properties',
    atMost: 3,
    run: () =>
      time(popup =>
        positionPopup(
          () => anchor,
          popup,
          {},
          () => {},
        ),
      ),
    baseline: () =>
      time(popup => {
        const { left, bottom } = anchor.getBoundingClientRect()
        popup.style.left = `${left}px`
        popup.style.top = `${bottom + 4}px`
        return () => {}
      }),
  },
]
