// The form on which a client leaves his contact by himself.
import { button, card, checkbox, element, messageBox, showFieldErrors, valuesOf } from '@/ui/plainPage/plainPage'
import { untilCredible } from '@/ui/plainPage/untilCredible'
import { contactFields, contactOf } from './contactFields'
import { askAndWait, type Biuro, resultArea, show, ustawNaglowek, whileWaiting } from './page'

/**
 * The screen takes this as a Partial, so each property may be absent and needs a fallback where it
 * is read.
 */
export interface StronaKlienta {
  biuro: Biuro
  tematy: string[]
  zakaz: string
  oswiadczenie: string
  rodo: string
  opiekun: { nazwa?: string }
  polecajacy: { etykieta?: string }
}

const labels = {
  imie: 'Imię',
  nazwisko: 'Nazwisko',
  telefon: 'Telefon',
  email: 'E-mail (nieobowiązkowo)',
  miejscowosc: 'Miejscowość',
  temat: 'Czego dotyczy rozmowa',
  notatka: 'Krótka wiadomość (nieobowiązkowo)',
}

/**
 * Builds the form, wires its submit handler and shows it last. startedAt must come from
 * performance.now(), as it is subtracted from that clock below.
 */
export function ekranKlienta(k: string, startedAt: number, strona: Partial<StronaKlienta>): void {
  ustawNaglowek('Zostaw kontakt', 'Zostaw kontakt', strona.biuro)
  const result = resultArea()
  const send = button('Wyślij', undefined, 'primary')
  const trap = element('input', '', 'trap', { name: 'www', tabindex: '-1', autocomplete: 'off', 'aria-hidden': 'true' })
  const form = element('form', [
    ...contactFields(labels, strona.tematy ?? [], true),
    messageBox('warning', strona.zakaz ?? ''),
    trap,
    checkbox('zgodaTelefon', strona.oswiadczenie ?? ''),
    checkbox('zgodaEmail', 'Zgadzam się także na kontakt e-mailem (nieobowiązkowo).'),
    send,
    result.area,
  ])
  // Turns off the browser's own checks, so submit fires even for a malformed e-mail and the
  // messages come from the answer.
  form.noValidate = true
  form.addEventListener('submit', (event) => {
    event.preventDefault()
    void whileWaiting(send, result, async () => {
      // Waits before the values are read, so edits made meanwhile are still sent and czasMs
      // includes the wait.
      await untilCredible(startedAt)
      const values = valuesOf(form)
      const { www, zgodaTelefon, zgodaEmail } = values
      // Whole milliseconds: a start at 1200 and a submit at 9700.4 give 8500.
      const czasMs = Math.round(performance.now() - startedAt)
      const request = { k, www, czasMs, klient: contactOf(values), zgodaTelefon, zgodaEmail }
      const { answer } = await askAndWait('/api/polecam/klient', request)
      // Success replaces the form with a thank-you card and returns true; a refusal keeps the form
      // and its input, and marks the fields named in pola.
      if (answer.ok) {
        show(card(element('h2', 'Dziękujemy'), messageBox('success', answer.message || 'Dziękujemy.')))
        return true
      }
      result.say('error', answer.message || 'Nie udało się wysłać formularza.')
      showFieldErrors(form, answer.pola)
    })
  })

  // May be missing, and then the sentence about the link is left out. One trailing full stop is
  // cut because the sentence adds its own, so a label ending in "K." doesn't end in two.
  const who = strona.polecajacy?.etykieta
  show(
    card(
      element('h2', `Zostaw kontakt, a ${strona.opiekun?.nazwa || 'doradca'} zadzwoni`),
      element(
        'p',
        `Wpisz swoje dane. Opiekun skontaktuje się z Tobą w wybranej sprawie.${who ? ` Link udostępnia: ${who.replace(/\.$/, '')}.` : ''}`,
      ),
      form,
      element('details', [
        element('summary', 'Informacja o danych osobowych'),
        element('p', [element('small', strona.rodo ?? '')]),
      ]),
    ),
  )
}
