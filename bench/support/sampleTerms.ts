/*
 * Fills a test server with invented insurance terms. For each product it stores the record, then
 * its pages through the indexer's own `storeIndex`, and collects an entry for the catalogue, which
 * is written once at the end.
 */
import { ServerTime } from '@/core/database/documents'
import { termsCataloguePath, termsProductPath } from '@/core/database/paths'
import type { PozycjaKatalogu, ProduktOwu } from '@/core/records/terms'
import { storeIndex } from '@server/jobs/termsIndexer/storeIndex'
import type { TestServer } from '@server/testing/startTestServer'
import { pick } from './sampleLead'

/**
 * Splits at any run of white space, because the line breaks and indents of the template are part
 * of the string.
 */
const words =
  `ubezpieczony ubezpieczyciel świadczenie wypadek szpital karencja nowotwór złośliwy operacja umowa suma składka
  okres odpowiedzialność wyłączenia ograniczenia choroba leczenie dzień miesiące 24 12 zgłoszenie dokumenty wypłata procent
  uszczerbek zdrowie śmierć zawał udar dziecko małżonek polisa rocznica wypowiedzenie termin obowiązek rozpoznanie lekarz
  badanie zabieg pobyt oddział złamanie oparzenie inwalidztwo renta opieka rehabilitacja assistance zakres wariant tabela
  limit warunki definicja oznacza zdarzenie nagłe zewnętrzne przyczyna następstwa ochrona początek koniec`.split(/\s+/)

/** A page of real terms has some 3,000 letters. */
function samplePage(): string {
  // 20 sentences of 18 words, so 360 words a page.
  return Array.from({ length: 20 }, () => `${Array.from({ length: 18 }, () => pick(words)).join(' ')}.`).join(' ')
}

/** Fills the library, as many products for each insurer. */
export async function addSampleTerms(server: TestServer, insurers: number, productsOfEach: number, pages: number) {
  const createdAt = new ServerTime(0)
  const produkty: PozycjaKatalogu[] = []
  // Products are numbered through and grouped by division: with four for each insurer, number 7
  // gives 7 / 4, rounded down to 1, so 'Towarzystwo 1'.
  for (let number = 0; number < insurers * productsOfEach; number++) {
    const id = `product${number}`
    const names = {
      name: `Produkt ${number}`,
      company: `Towarzystwo ${Math.floor(number / productsOfEach)}`,
      segment: 'Życie',
    }
    await server.documents.set(termsProductPath(id), { ...names, createdAt } satisfies ProduktOwu)
    const texts = Array.from({ length: pages }, (_, page) => ({ pageNumber: page + 1, content: samplePage() }))
    await storeIndex(server, id, texts)
    produkty.push({ ...names, id, grupowy: false, status: 'w_sprzedazy', tresc: true })
  }
  // Written after the loop, so the catalogue never names a product whose pages are not stored yet.
  await server.documents.set(termsCataloguePath(), { produkty, updatedAt: createdAt })
}
