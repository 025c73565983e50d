import { expect, test } from 'vitest'
import { attachmentLink, messageParts } from './messageParts'

test('addresses in a text are found, and everything else stays text', () => {
  const text = 'Napisz do jan.kos@biuro.pl, oferta: https://a.pl/x?y=1 <b>pilne</b>'
  const parts = messageParts(text)
  expect(parts.map((part) => part.text).join('')).toBe(text)
  expect(parts.filter(({ kind }) => kind !== 'text')).toEqual([
    { kind: 'email', text: 'jan.kos@biuro.pl' },
    { kind: 'link', text: 'https://a.pl/x?y=1' },
  ])
})

test('a long code that somebody has pasted holds nobody up', () => {
  const text = 'a'.repeat(500_000)
  expect(messageParts(text)).toEqual([{ kind: 'text', text }])
})

test.each([
  ['https://dysk.example/a.pdf', true],
  ['http://localhost:3000/files/klucz/a.pdf', true],
  ['http://localhost:3000/api/x', false],
  ['javascript:alert(1)', false],
  ['data:text/html,<script>1</script>', false],
  ['//obcy.example/a', false],
])('the attachment at %s opens: %s', (address, opens) => {
  expect(attachmentLink(address) !== '').toBe(opens)
})
