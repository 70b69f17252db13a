import { expect, test } from 'vitest'
import { render } from '#src/lib/testing/render.tsx'
import { parseDocxHtml } from './docx-elements.tsx'

const PNG = 'data:image/PNG;base64,AA=='

test.each([
  ['<a href="javascript:alert(1)" onclick="x()"><b>hi</b></a>', '<span><b>hi</b></span>'],
  ['<a href="/x">hi</a>', '<span>hi</span>'],
  ['<a href="HTTPS://x.y">hi</a>', '<a href="HTTPS://x.y" target="_blank" rel="noopener noreferrer">hi</a>'],
  [
    `<img src="https://x.y/a.png"><img src="data:image/svg+xml;base64,AA"><img src="${PNG}">`,
    `<img alt="" src="${PNG}">`,
  ],
  ['<section id="a" style="color:red"><!-- no -->hi<script>x()</script></section>', '<div>hi<div>x()</div></div>'],
  ['<table><tr><td class="x">1</td></tr></table>', '<table><tbody><tr><td>1</td></tr></tbody></table>'],
])('%s', (html, expected) => {
  const { host } = render(parseDocxHtml(html))
  expect(host.innerHTML.replace(/ class="[^"]*"/g, '')).toBe(expected)
})
