/*
 * Checks how stored addresses become links on a screen and in a mail, how a mail link is put
 * together, and which addresses pass as Google review links.
 */
import { expect, test } from 'vitest'
import { httpLink, isGoogleReviewUrl, mailtoLink, safeHref } from './links'

// The two outputs differ on purpose: plain `http` is kept on screen but becomes `#` in a mail,
// while `tel:` is the other way round. A refused address gives an empty string on screen and `#`
// in a mail.
test.each([
  ['  HTTPS://a.pl/"', 'https://a.pl/%22', '  HTTPS://a.pl/&quot;'],
  ['http://a.pl/x', 'http://a.pl/x', '#'],
  ['tel:601234567', '', 'tel:601234567'],
  ['java\tscript:alert(1)', '', '#'],
  ['//a.pl', '', '#'],
  [undefined, '', '#'],
])('%j on a screen and in a mail', (address, onScreen, inMail) => {
  expect([httpLink(address), safeHref(address)]).toEqual([onScreen, inMail])
})

test('a stored address cannot add to the message', () => {
  // The `?` and `=` are encoded, so `bcc` stays part of the address instead of becoming a header.
  expect(mailtoLink('a@b.pl?bcc=c@d.pl')).toBe('mailto:a@b.pl%3Fbcc%3Dc@d.pl')
  expect(mailtoLink('', { subject: 'A & B', body: '1\n2' })).toBe('mailto:?subject=A%20%26%20B&body=1%0A2')
})

// The host has to end in a Google domain: the name as a subdomain of another site, under an
// unlisted ending or as the tail of a longer word fails, and so does plain `http`.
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
