/*
 * Builds the Polish prompt in which a model is asked to judge, policy by policy, whether a
 * reported event is covered. `promptOcenyPolis` puts the description, the kind and the list of
 * possible kinds first, then one block from `policyBlock` for each policy that has passages, then
 * fixed rules and the JSON shape of the reply. It only joins strings: finding the passages,
 * sending the prompt and reading the reply are left to its caller.
 */
import { rodzajeSzkod } from '@/core/claims/claimKinds'
import type { PolisaKlienta } from '@/core/policies/policies'
import { translateInto } from '@/core/texts/text'
import type { Fragment } from '@/terms/indexReader'
import { etykietaRodzaju } from '@/core/claims/claimWording'

/** A policy with the passages of its terms that speak of the event. */
export interface PolisaZFragmentami extends PolisaKlienta {
  fragmenty: readonly Fragment[]
  /** The name of the terms, as quotes cite it. */
  dokument: string
  /** Why the passages cannot decide: the policy has another edition of them. Else empty. */
  inneWydanie: string
  /** Then how many days its own edition gives to report; 0 when that is not known. */
  dniWlasnegoWydania: number
}

interface Asked {
  opis: string
  /** The kind that the agent chose. */
  rodzaj: string
  polisy: readonly PolisaZFragmentami[]
}

/**
 * Counted per policy, not for the whole prompt, so the prompt still grows with the number of
 * policies: three full blocks come to about 27,000 characters.
 */
const limitZnakowPolisy = 9000

function policyBlock({ klucz, towarzystwo, produkt, fragmenty, dokument }: PolisaZFragmentami): string {
  let lines = ''
  for (const { text, pageNumber } of fragmenty) {
    // With a page the line starts like `[Terms (A1), str. 12]`; without one the page part is left
    // out and the name stands alone.
    const line = `[${dokument}${pageNumber ? `, str. ${pageNumber}` : ''}] ${text.trim()}\n`
    // Ends at the first passage that doesn't fit and never cuts one, since the rules ask for
    // literal quotes. The search hands passages over best first, so what falls away is the least
    // relevant: after 8,500 characters a line of 600 would make 9,100, and it and all later ones
    // are dropped.
    if (lines.length + line.length > limitZnakowPolisy) break
    lines += line
  }
  return `### POLISA ${klucz}: ${towarzystwo} ${produkt}\n${lines}`
}

export function promptOcenyPolis({ opis, rodzaj, polisy }: Asked): string {
  // The reply has to name an id, and the label tells the model what that id means. The labels are
  // fixed to Polish because the rest of the prompt is.
  const kinds = rodzajeSzkod.map(({ id }) => `${id} (${translateInto('pl', etykietaRodzaju(id))})`).join(', ')
  // A policy without passages gets no block, so the model is not asked about it. When none is
  // left, the placeholder for an empty list takes their place.
  const terms = polisy.filter(({ fragmenty }) => fragmenty.length > 0).map(policyBlock)
  // The line breaks and the missing indentation are part of the prompt. The optional kind carries
  // its own `\n` inside the expression, so an empty `rodzaj` leaves no blank line behind.
  return `Jesteś asystentem agenta ubezpieczeniowego w Polsce. Klient zgłasza szkodę w mieniu albo roszczenie o świadczenie (zdrowie, życie, śmierć). Słownictwo dopasuj do zdarzenia: przy szkodach osobowych pisz o świadczeniu, dokumentacji medycznej i lekarzu orzeczniku, nigdy o rzeczoznawcy, kosztorysie naprawy ani oględzinach mienia. Oceniasz WYŁĄCZNIE na podstawie podanych fragmentów OWU.

OPIS ZDARZENIA (bez danych osobowych): ${opis.trim() || '(brak opisu)'}
${rodzaj && `RODZAJ WSKAZANY PRZEZ AGENTA: ${rodzaj}\n`}RODZAJE SZKÓD: ${kinds}

FRAGMENTY OWU POLIS KLIENTA:
${terms.join('\n') || '(brak polis z OWU)'}

ZASADY:
1. Oceń każdą polisę z listy powyżej: "objete" tylko wtedy, gdy fragment wprost obejmuje zdarzenie; "mozliwe", gdy zależy to od warunków albo fragmenty nie wystarczają; "nieobjete", gdy fragment wprost je wyłącza.
2. "cytat" to dosłowny fragment podanego tekstu, najwyżej 300 znaków, bez skracania w środku; pusty, gdy takiego nie ma.
3. Nie wymyślaj zakresu ani kwot.
4. "obowiazki" każdej polisy to obowiązki klienta po zdarzeniu z jej OWU (na przykład termin zgłoszenia, policja, zachowanie uszkodzonych rzeczy), najwyżej 5; przy każdym "cytat" to dosłowny fragment, z którego on wynika, najwyżej 200 znaków. Obowiązku bez takiego fragmentu nie podawaj.
5. "dniNaZgloszenie" każdej polisy to liczba dni na zgłoszenie do towarzystwa z jej OWU; 0, gdy jej fragmenty tego nie podają.
6. Pisz prostym polskim, bez myślników.

Odpowiedz samym JSON:
{"rodzaj":"id z listy","ocKomunikacyjne":false,"polisy":[{"klucz":"","ocena":"objete|mozliwe|nieobjete","cytat":"","uzasadnienie":"jedno lub dwa zdania","obowiazki":[{"tekst":"","cytat":""}],"dniNaZgloszenie":0}]}`
}
