/*
 * Covers the template from its start to the faults named before sending, along with the neighbours
 * that feed it: recipients, drafts and ready layouts. Most cases begin with a default template for
 * one agent and change a single thing. The expected wording is Polish, so these tests depend on
 * the language translate uses here.
 */
import { expect, test } from 'vitest'
import { emailScenarios } from '@/core/email/emailStyles'
import { emptyBlock } from '@/core/email/renderEmailHtml'
import type { EmailBlock, EmailTemplate } from '@/core/records/messages'
import { publicUrl } from '@/core/settings'
import { blocksOfDraft } from './generateCampaignDraft'
import { recipientList } from './recipients'
import { blocksOfLayout, emailReadyLayouts } from './readyLayouts'
import {
  defaultTemplate,
  emailQualityChecklist,
  faultsForReaders,
  holdsOwnWords,
  layOver,
  openTemplate,
  picturesGone,
  withImageLayout,
} from './studioTemplate'

const me = 'joanna@biuro.pl'

/**
 * One sign per line of the checklist, in its order: subject, headline, text, button, picture,
 * preheader, picture descriptions. Faults for readers would come before these seven, and the
 * warnings about an empty address or picture after them.
 */
const results = (template: EmailTemplate) =>
  emailQualityChecklist(template)
    .map(({ isGood }) => (isGood ? '+' : '-'))
    .join('')

// With no pictures at all the seventh sign is still a plus, since there is none without a
// description. The last two cases have eight signs because each adds one warning at the end.
test.each<[about: string, changes: EmailTemplate, result: string]>([
  ['a new welcome', {}, '-+++--+'],
  ['a long subject and headline', { subject: 'x'.repeat(61), mainHeadline: 'a b c d e f g h i' }, '--++--+'],
  ['a button that leads nowhere', { blocks: [{ type: 'button', text: 'Tak', url: 'https://' }] }, '-+-+--+-'],
  ['a picture that was never chosen', { blocks: [{ type: 'image', url: '' }] }, '-+----+-'],
])('the checklist of %s', (_about, changes, result) => {
  // The changes replace whole fields: a case that gives blocks loses the starter's text, which is
  // why its third sign turns to minus.
  expect(results({ ...defaultTemplate('WELCOME', me), ...changes })).toBe(result)
})

test('the second subject of another template never stays behind', () => {
  const onScreen = { subject: 'A', subjectB: 'B', projectName: 'Lato', width: 680 }
  // The width of 680 stays because the next template names none, while subjectB and the project
  // are emptied although it does not name them either.
  expect(layOver(onScreen, { subject: 'C' })).toEqual({
    subject: 'C',
    subjectB: '',
    projectName: '',
    projectId: '',
    width: 680,
  })
})

// Only a width that does not suit the new place is changed: 100 shrinks to 33 at the side, 45
// grows to 100 when full, and 60 is wide enough to stay.
test.each<[EmailBlock, 'full' | 'left', number | undefined]>([
  [{ type: 'image', imageWidth: 100 }, 'left', 33],
  [{ type: 'image', layout: 'left', imageWidth: 45 }, 'full', 100],
  [{ type: 'image', layout: 'left', imageWidth: 60 }, 'full', 60],
])('a picture %o moved to "%s" is %s per cent wide', (block, layout, width) => {
  expect(withImageLayout({ ...emptyBlock('image'), ...block }, layout).imageWidth).toBe(width)
})

test('recipients are told apart by address alone', () => {
  // Case and outer spaces do not make a second recipient, a line without an address is dropped,
  // and the order of first appearance is kept.
  expect(recipientList(' ANNA@poczta.pl\nanna@poczta.pl\nbez adresu\njan@poczta.pl')).toEqual([
    'anna@poczta.pl',
    'jan@poczta.pl',
  ])
})

test('a draft keeps the order of its sections and drops what it cannot fill', () => {
  const sections = [{ type: 'text', content: 'Witam' }, { type: 'image' }, { type: 'film' }, { type: 'card' }]
  // The unknown type film and a card without any words are dropped, while a picture stays although
  // nothing is given for it.
  expect(blocksOfDraft({ sections }, me).map(({ type }) => type)).toEqual(['text', 'image'])
  // The same sections now yield a card, because cardTitle fills it, and buttonText adds a button
  // at the end that no section asked for.
  expect(blocksOfDraft({ sections, cardTitle: 'Oferta', buttonText: 'Umów' }, me).map(({ type }) => type)).toEqual([
    'text',
    'image',
    'card',
    'button',
  ])
})

test('no ready button leads clients to the sign-in page of the staff', () => {
  const button = { type: 'button', text: 'Przejdź do panelu klienta', url: publicUrl } as const
  // Every source of ready buttons is gathered here: the starters, the ready layouts, a draft, and
  // a stored template whose button still has the old address.
  const ready = [
    ...emailScenarios.map(({ id }) => defaultTemplate(id, me).blocks ?? []),
    ...emailReadyLayouts.map((layout) => blocksOfLayout(layout, me)),
    blocksOfDraft({ buttonText: 'Umów' }, me),
    openTemplate({ blocks: [button] }, me).blocks ?? [],
  ]
  for (const blocks of ready) {
    const buttons = blocks.filter(({ type }) => type === 'button')
    // Without this a source that lost its button would pass, as the loop below would have nothing
    // to check.
    expect(buttons.length).toBeGreaterThan(0)
    for (const { text, url } of buttons) {
      expect(url).toBe(`mailto:${me}`)
      expect(text).not.toContain('panelu')
    }
  }
})

test('what readers would stumble over is named', () => {
  const template = defaultTemplate('NEW_FEATURE', me)
  const button: EmailBlock = { type: 'button', text: 'Więcej', url: 'na stronie' }
  // The dead link comes first although its button is the last block: faults are grouped by kind,
  // not by their place in the letter.
  expect(faultsForReaders({ blocks: [...(template.blocks ?? []), button] })).toEqual([
    'Adres przycisku „Więcej” nie zadziała: na stronie',
    'Tekst do podmiany: „Opisz tutaj, co obejmuje nowa ochrona i dla kogo jest przeznaczona.”',
  ])
  expect(faultsForReaders(defaultTemplate('WELCOME', me))).toEqual([])
  expect(faultsForReaders({ subject: '{{imię}}, {{nazwisko}}, {{email}}' })).toEqual([
    expect.stringContaining('{{nazwisko}}'),
  ])
})

test('a picture that has left the library is named, and pictures from elsewhere are not looked for', () => {
  const ownStart = `${publicUrl}/i/mail_assets_agents/anna/`
  const pictures = ['1_a.png', '2_za%C5%82%C4%85cznik.png'].map(
    (name) => ({ type: 'image', url: ownStart + name }) as const,
  )
  const template: EmailTemplate = { logoUrl: 'https://biuro.example/logo.png', blocks: pictures }
  // The library holds only the first picture. The second is named with its number prefix removed
  // and its escapes decoded, and the logo is skipped because its address does not begin with
  // ownStart.
  const gone = picturesGone(template, ownStart, [ownStart + '1_a.png'])
  expect(faultsForReaders(template, gone)).toEqual(['Tego zdjęcia nie ma już w bibliotece: załącznik.png'])
})

test('only words that stand nowhere else are asked about', () => {
  const ready = defaultTemplate('WELCOME', me)
  // The round trip through JSON gives the template the shape of a stored one, without undefined
  // fields, and that alone must not count as a change.
  const opened = openTemplate(JSON.parse(JSON.stringify(ready)) as EmailTemplate, me)
  expect(holdsOwnWords(opened, [ready])).toBe(false)
  expect(holdsOwnWords({ ...opened, subject: 'Nowa oferta' }, [ready])).toBe(true)
})
