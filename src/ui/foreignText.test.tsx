import { render } from '@testing-library/react'
import { expect, test } from 'vitest'
import { AiReportView } from './AiReportView'
import { SafeHtml } from './SafeHtml'

test.each([
  ['<b onclick="steal()">Jan</b><script>steal()</script>', '<b>Jan</b>'],
  ['<p class="fixed inset-0">a</p><style>*{color:red}</style><form><input></form>', '<p>a</p>'],
  ['<a href="javascript:steal()">a</a>', '<a target="_blank" rel="noopener noreferrer">a</a>'],
])('of %s only the harmless part is shown', (html, shown) => {
  expect(render(<SafeHtml html={html} />).container.firstElementChild?.innerHTML).toBe(shown)
})

test('a report shows markup as text', () => {
  const { container } = render(<AiReportView content={'## 🎯 Wniosek\n- <img src=x> https://www.firma.pl/'} />)
  expect(container.textContent).toBe('Wniosek<img src=x> firma.pl')
  expect(container.querySelector('a')?.href).toBe('https://www.firma.pl/')
})
