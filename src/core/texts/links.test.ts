import { expect, test } from 'vitest'
import { completeLink, httpLink, isGoogleReviewUrl, mailtoLink, safeHref } from './links'

const file = `/files/${'k'.repeat(32)}/a.pdf`

test.each([
  ['  HTTPS://a.pl/"', 'https://a.pl/%22', '  HTTPS://a.pl/&quot;'],
  ['http://a.pl/x', 'http://a.pl/x', '#'],
  ['tel:601234567', '', 'tel:601234567'],
  ['java\tscript:alert(1)', '', '#'],
  ['//a.pl', '', '#'],
  [undefined, '', '#'],
  [`http://localhost:4900${file}`, `http://localhost:3000${file}`, `http://localhost:3000${file}`],
  ['http://localhost:4900/files/k/a.pdf', 'http://localhost:4900/files/k/a.pdf', '#'],
])('%j on a screen and in a mail', (address, onScreen, inMail) => {
  expect([httpLink(address), safeHref(address)]).toEqual([onScreen, inMail])
})

test.each([
  ['www.biuro.pl', 'https://www.biuro.pl'],
  [' biuro.pl/oferta?a=1 ', 'https://biuro.pl/oferta?a=1'],
  ['http://biuro.pl', 'https://biuro.pl'],
  ['jan@biuro.pl', 'mailto:jan@biuro.pl'],
  ['tel:601234567', 'tel:601234567'],
  ['http://localhost:3000/oferta', 'http://localhost:3000/oferta'],
  ['na stronie', 'na stronie'],
  ['javascript:alert(1)', 'javascript:alert(1)'],
  ['https://', 'https://'],
  ['', ''],
])('whoever types %j as an address means %j', (typed, meant) => {
  expect(completeLink(typed)).toBe(meant)
})

test('a stored address cannot add to the message', () => {
  expect(mailtoLink('a@b.pl?bcc=c@d.pl')).toBe('mailto:a@b.pl')
  expect(mailtoLink('jan&ola@b.pl / c@d.pl')).toBe('mailto:jan%26ola@b.pl')
  expect(mailtoLink('', { subject: 'A & B', body: '1\n2' })).toBe('mailto:?subject=A%20%26%20B&body=1%0A2')
})

test.each([
  ['https://g.page/r/abc/review', true],
  ['https://search.google.com/local/writereview', true],
  ['https://www.google.co.uk/maps', true],
  ['http://google.pl', false],
  ['https://google.com.evil.pl', false],
  ['https://google.zly.pl', false],
  ['https://notgoogle.com', false],
])('%s is a review link: %s', (address, passes) => {
  expect(isGoogleReviewUrl(address)).toBe(passes)
})
