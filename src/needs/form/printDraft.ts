import { escapeHtml } from '@/core/texts/escapeHtml'
import {
  budzetyApk,
  decyzjeApk,
  formyRozmowyApk,
  obszaryRyzyk,
  okresyOchronyApk,
  ryzykaObszaru,
  stanyPrzyszlosciApk,
  sytuacjeZycioweApk,
} from '@/core/needs/needsCatalogues'
import type { DokumentApk } from '@/core/needs/needsDocument'
import type { LeadFields } from '@/core/records/lead'
import { dataPl } from '@/core/time/formatDates'
import { printPage } from '@/platform/printPage'

const styles = `body{font:14px/1.5 sans-serif;color:#111827;max-width:720px;margin:24px auto;padding:0 16px}
h1{font-size:22px}h2{font-size:16px;margin:22px 0 6px;border-bottom:1px solid #d1d5db}h3{font-size:14px;margin:10px 0 2px}
table{border-collapse:collapse;width:100%}th,td{text-align:left;vertical-align:top;padding:3px 8px 3px 0}th{width:34%}
ul{margin:2px 0;padding-left:20px}.note{background:#fef3c7;padding:8px 12px}`

type Row = [label: string, value: string | undefined]

function table(rows: Row[]): string {
  const cells = rows.flatMap(([label, value]) =>
    value ? [`<tr><th>${escapeHtml(label)}</th><td>${escapeHtml(value)}</td></tr>`] : [],
  )
  return cells.length > 0 ? `<table>${cells.join('')}</table>` : ''
}

const list = (items: string[]) => `<ul>${items.map((item) => `<li>${escapeHtml(item)}</li>`).join('')}</ul>`
const heading = (text: string) => `<h2>${escapeHtml(text)}</h2>`
const paragraph = (text: string) => (text ? `<p>${escapeHtml(text)}</p>` : '')

/** The draft in Polish, as the document will be, whatever the language of the screen. */
export function draftHtml(form: DokumentApk, lead: LeadFields, now = new Date()): string {
  const { agent, sytuacja, ryzyka, sumy, rekomendacja, odmowa, przyszlosc } = form
  const areas = obszaryRyzyk.flatMap((area) => {
    const chosen = ryzykaObszaru(area).filter(([key]) => ryzyka.includes(key))
    if (chosen.length === 0) return []
    const sum = sumy[area.id]
    return [
      `<h3>${escapeHtml(area.nazwa)}</h3>${list(chosen.map(([, label]) => label))}${paragraph(sum ? `Oczekiwana suma: ${sum}` : '')}`,
    ]
  })
  const later = obszaryRyzyk.flatMap(({ id, nazwa }) => {
    const need = przyszlosc[id]
    return need
      ? [[`${nazwa}: ${stanyPrzyszlosciApk[need.stan]}`, need.kiedy, need.gdzie].filter(Boolean).join(', ')]
      : []
  })
  const tags = sytuacja.znaczniki.map((tag) => (sytuacjeZycioweApk as Record<string, string>)[tag] ?? tag)
  return [
    '<h1>Analiza potrzeb klienta: SZKIC</h1>',
    `<p class="note">To jest roboczy szkic, niezatwierdzony. Dokumentem dla klienta jest dopiero wersja zatwierdzona w systemie. Wydruk: ${escapeHtml(now.toLocaleString('pl-PL'))}.</p>`,
    table([
      ['Klient', form.klient.imieNazwisko || lead.name || lead.fullName],
      ['Data rozmowy', dataPl(form.dataRozmowy)],
      ['Forma rozmowy', form.forma && formyRozmowyApk[form.forma]],
      ['Agent', agent.imieNazwisko],
      ['Numer KNF', agent.numerRpu],
      ['Towarzystwa', agent.towarzystwa],
    ]),
    heading('Sytuacja klienta'),
    list(tags.length > 0 ? tags : ['brak']),
    paragraph(sytuacja.opis),
    heading('Przed czym klient chce się ubezpieczyć'),
    areas.join('') || paragraph('brak zaznaczonych potrzeb'),
    table([
      ['Na jak długo', form.okres && okresyOchronyApk[form.okres]],
      ['Budżet', form.budzet && budzetyApk[form.budzet]],
      ['Inne potrzeby', form.innePotrzeby],
      ['Czego klient nie chce', form.czegoNieChce],
    ]),
    later.length > 0 ? heading('Na przyszłość') + list(later) : '',
    heading('Propozycja i decyzja'),
    table([
      ['Decyzja', form.decyzja && decyzjeApk[form.decyzja]],
      ['Klient nie podał części informacji', odmowa.tak ? odmowa.czego || 'tak' : ''],
      ['Towarzystwo', rekomendacja.towarzystwo.trim()],
      ['Produkt', rekomendacja.produkt],
      ['Suma', rekomendacja.suma],
      ['Składka', rekomendacja.skladka],
      ['Wyłączenia', rekomendacja.wylaczenia],
      ['Uzasadnienie', form.uzasadnienie],
      ['Rozważone inne rozwiązania', form.alternatywy],
      ['Uwagi klienta', form.uwagiKlienta],
    ]),
  ].join('')
}

/** False when the browser refuses the new window. */
export function printDraft(form: DokumentApk, lead: LeadFields): boolean {
  return printPage(`Szkic analizy potrzeb, ${lead.name || lead.fullName || ''}`, draftHtml(form, lead), styles)
}
