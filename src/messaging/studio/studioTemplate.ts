// The template on the studio's screen: how it starts, how a stored one is opened, and what is said of it before sending.
import { unknownMarks } from '@/core/email/readerMarks'
import { answerButton, buildStarterBlocks } from './starterBlocks'
import { completeLink, safeHref } from '@/core/texts/links'
import type { CampaignScenario, EmailBlock, EmailTemplate } from '@/core/records/messages'
import { publicUrl } from '@/core/settings'
import { translate, translateInto } from '@/core/texts/text'

/**
 * Stored texts are compared with these word for word. If one is altered here, stored templates
 * that hold the former wording keep it in Polish, whatever the language of the screen.
 */
const polishDefaults = {
  mainHeadline: 'Witaj!',
  footerText: 'Wiadomość od Twojego doradcy ubezpieczeniowego.',
  unsubscribe: 'Wypisz się',
}

/**
 * A function rather than a constant, so that the texts are translated at the time of the call and
 * no two templates share their lists.
 */
export function emptyTemplate(): EmailTemplate {
  return {
    subject: '',
    style: 'editorial',
    fontFamily: 'sans',
    width: 640,
    preheader: '',
    brandName: '',
    brandTagline: '',
    logoUrl: '',
    mainHeadline: translate('emailStudio.defaultMainHeadline'),
    headlineAlign: 'center',
    footerText: translate('emailStudio.defaultFooterText'),
    footerLinks: [
      {
        label: translate('emailStudio.defaultUnsubscribeLabel'),
        url: `${publicUrl}/unsubscribe?email={{email}}`,
      },
    ],
    blocks: [],
  }
}

export function defaultTemplate(scenario: CampaignScenario, agentEmail: string): EmailTemplate {
  return { ...emptyTemplate(), blocks: buildStarterBlocks(scenario, agentEmail) }
}

/** The starters' buttons once led to the staff's sign-in page. */
function openBlocks(blocks: readonly EmailBlock[] = [], agentEmail: string): EmailBlock[] {
  // The id is filled in only where it is missing. The button's replacement is spread last to win
  // over the stored text and url, and it needs an address exactly equal to publicUrl: one with a
  // path after it is left alone.
  return blocks.map((block, index) => ({
    ...block,
    id: block.id || `b-${Date.now()}-${index}`,
    ...(block.type === 'button' && block.url === publicUrl && answerButton(block.text ?? '', agentEmail)),
  }))
}

/** What was never changed of the ready texts follows the language of the screen. */
export function openTemplate(
  { id: _id, ...stored }: EmailTemplate & { id?: string },
  agentEmail: string,
): EmailTemplate {
  // The id of the stored record is taken off above, so it is not written back as a field of the
  // template.
  const opened = { ...stored, blocks: openBlocks(stored.blocks, agentEmail) }
  if (stored.mainHeadline === polishDefaults.mainHeadline)
    opened.mainHeadline = translate('emailStudio.defaultMainHeadline')
  if (stored.footerText === polishDefaults.footerText) opened.footerText = translate('emailStudio.defaultFooterText')
  if (stored.footerLinks) {
    // Only the label is exchanged; the address of the link stays as stored.
    opened.footerLinks = stored.footerLinks.map((link) =>
      link.label === polishDefaults.unsubscribe
        ? { ...link, label: translate('emailStudio.defaultUnsubscribeLabel') }
        : link,
    )
  }
  return opened
}

/** Lays another template over the one on screen. Its second subject and its project never stay behind. */
export function layOver(onScreen: EmailTemplate, next: EmailTemplate): EmailTemplate {
  // The order of the spreads decides. Fields that next lacks keep the value on screen, such as a
  // width of 680, but the three emptied here do not, unless next brings its own.
  return { ...onScreen, subjectB: '', projectName: '', projectId: '', ...next }
}

/**
 * Reduces a template to what can be written in it, as one string to compare. Style, width, brand
 * and footer are left out, so a change to those alone does not count as own words.
 */
function wordsOf({
  subject = '',
  subjectB = '',
  preheader = '',
  mainHeadline = '',
  blocks = [],
}: EmailTemplate): string {
  const written = blocks.map(({ type, content, title, desc, text, url, alt }) => [
    type,
    content,
    title,
    desc,
    text,
    url,
    alt,
  ])
  // Missing texts become empty ones, so a field that was never stored equals one that was left
  // blank. JSON keeps the borders between fields: "ab" and "" differ from "a" and "b".
  return JSON.stringify([
    subject,
    subjectB,
    preheader,
    mainHeadline,
    written.map((texts) => texts.map((one) => one ?? '')),
  ])
}

/** Whether something was written that stands in none of the others. */
export function holdsOwnWords(template: EmailTemplate, others: readonly EmailTemplate[]): boolean {
  // With no others to compare, the answer is true, even for an empty template.
  return !others.some((other) => wordsOf(other) === wordsOf(template))
}

/** The agent's own pictures in a mail that his library no longer holds, by their names. */
export function picturesGone({ logoUrl, blocks = [] }: EmailTemplate, ownStart: string, library: readonly string[]) {
  // The logo may come from the library as well, though it is no block.
  const used = [logoUrl, ...blocks.filter(({ type }) => type === 'image').map(({ url }) => url)]
  // An address like ownStart + "2_za%C5%82%C4%85cznik.png" becomes "załącznik.png": the start is
  // cut off, the escapes are decoded, then the leading number goes.
  return used
    .filter((url) => url !== undefined && url.startsWith(ownStart) && !library.includes(url))
    .map((url = '') => decodeURIComponent(url.slice(ownStart.length)).replace(/^\d+_/, ''))
}

interface Check {
  isGood: boolean
  text: string
}

/**
 * Null, undefined and mere spaces count as not filled.
 */
const isFilled = (text: unknown) => String(text ?? '').trim() !== ''

/** Of the ready texts those that only tell what to write there. */
const instructions = [
  'emailStudio.starterTemplates.NEW_FEATURE.cardDesc',
  'emailStudio.starterTemplates.MARKETING.cardDesc',
  ...[
    'uTytulPrzyciagaUwage',
    'uWstep',
    'uPierwszaKorzysc',
    'uDrugaKorzysc',
    'uTrzeciaKorzysc',
    'uJednoZdanie',
    'uKrotkoINaTemat',
    'uJedenAkapit',
    'uNaglowekNadZdjeciem',
    'uOpisPodZdjeciem',
    'uTekstObokZdjecia',
    'uCoSieZmieni',
    'uWpiszDate',
  ].map((key) => `sek.AgentEmailStudio.${key}`),
]

/**
 * What its readers would stumble over: buttons that lead nowhere, pictures that are gone, marks that nobody fills in, and
 * texts for the agent.
 */
export function faultsForReaders(template: EmailTemplate, gone: readonly string[] = []): string[] {
  const { blocks = [], subject, subjectB, preheader, mainHeadline, footerText } = template
  // A button without any address is not named here; the checklist has its own line for that.
  const deadLinks = blocks
    .filter(({ type, url }) => type === 'button' && isFilled(url) && safeHref(completeLink(url)) === '#')
    .map(({ text, url = '' }) => translate('sek.AgentEmailStudio.adresNieZadziala', { text, url }))
  // Joined by line breaks so that the end of one text and the start of the next cannot form a mark
  // or an instruction together.
  const written = blocks.flatMap(({ content, title, desc }) => [content, title, desc]).join('\n')
  const labels = blocks.map(({ text }) => text)
  const marks = unknownMarks([subject, subjectB, preheader, mainHeadline, footerText, ...labels, written].join('\n'))
  // Each instruction is sought in the language of the screen and in Polish, since a template may
  // have been begun in either. The Set keeps it from being named twice when both are the same.
  const left = instructions
    .flatMap((key) => [...new Set([translate(key), translateInto('pl', key)])])
    .filter((text) => written.includes(text))
    .map((text) => translate('sek.AgentEmailStudio.tekstDoPodmiany', { text }))
  const missing = gone.map((name) => translate('sek.AgentEmailStudio.zdjeciaNieMaWBibliotece', { name }))
  const unfilled = marks.map((mark) => translate('sek.AgentEmailStudio.nieznanyZnacznik', { mark }))
  return [...deadLinks, ...missing, ...unfilled, ...left]
}

/** It advises; it never holds a campaign back. */
export function emailQualityChecklist(template: EmailTemplate, gone: readonly string[] = []): Check[] {
  const { subject = '', mainHeadline = '', preheader, blocks = [] } = template
  const of = (type: EmailBlock['type']) => blocks.filter((block) => block.type === type)
  // Splitting an empty headline yields one empty string, which filter(Boolean) removes, so the
  // count is 0 and not 1.
  const words = mainHeadline.trim().split(/\s+/).filter(Boolean).length
  // Only text blocks are counted; the words on cards do not add to the length.
  const textLength = of('text').reduce((sum, { content = '' }) => sum + content.length, 0)
  const labelled = of('button').filter(({ text }) => isFilled(text))
  const pictures = of('image').filter(({ url }) => isFilled(url))
  // The upper bounds are inclusive: a subject of 60 characters is good and one of 61 is not.
  // Letters without pictures pass the last check, because every holds for an empty list.
  const checks: [isGood: boolean, key: string][] = [
    [subject.trim().length > 0 && subject.trim().length <= 60, 'emailStudio.checkSubjectLength'],
    [words > 0 && words <= 8, 'emailStudio.checkHeadlineLength'],
    [textLength > 0 && textLength <= 800, 'emailStudio.checkTextLength'],
    [labelled.length > 0, 'emailStudio.checkHasButton'],
    [pictures.length > 0, 'emailStudio.checkHasImage'],
    [isFilled(preheader), 'sek.AgentEmailStudio.zajawkaObokTematuJestWypelniona'],
    [pictures.every(({ alt }) => isFilled(alt)), 'sek.AgentEmailStudio.kazdyObrazekMaOpisSkrzynkiBlokuja'],
  ]
  if (labelled.some(({ url }) => /^(?:https?:\/\/)?$/i.test((url ?? '').trim())))
    checks.push([false, 'sek.AgentEmailStudio.przyciskNieMaWpisanegoAdresuZostalo'])
  if (pictures.length < of('image').length) checks.push([false, 'emailStudio.checkEmptyImage'])
  // Faults come first and are translated already, whereas the checks still carry their keys.
  return [
    ...faultsForReaders(template, gone).map((text) => ({ isGood: false, text })),
    ...checks.map(([isGood, key]) => ({ isGood, text: translate(key) })),
  ]
}

/** A side picture is small, a full one is not. */
export function withImageLayout(block: EmailBlock, layout: 'full' | 'left' | 'right'): EmailBlock {
  const isSide = block.layout === 'left' || block.layout === 'right'
  // A block without a width counts as 33 at the side and 100 otherwise, which are the widths the
  // moves below set.
  const width = Number(block.imageWidth ?? (isSide ? 33 : 100))
  // Only a picture coming from the side is widened, and only up to 50: 45 becomes 100, 60 stays.
  if (layout === 'full') return { ...block, layout, ...(isSide && width <= 50 && { imageWidth: 100 }) }
  // Moving from left to right keeps the width, and so does a full picture that was already 50 or
  // narrower.
  return { ...block, layout, ...(!isSide && width > 50 && { imageWidth: 33 }) }
}
