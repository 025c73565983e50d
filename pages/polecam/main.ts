// The page of a referrer. Under `/polecam/<code>` he signs in with a code by SMS; under `/p/<code>` his clients leave
// their contact. It keeps nothing on the device: the sign-in lies in a cookie that no script can read.
import { button, card, element, messageBox } from '@/ui/plainPage/plainPage'
import { ekranKlienta, type StronaKlienta } from './klient'
import {
  askAndWait,
  codeField,
  k,
  noConnection,
  resultArea,
  show,
  strefa,
  ustawNaglowek,
  whileWaiting,
  zoneUrl,
} from './page'
import { type DaneStrefy, type Ekran, ekranGlowny } from './strefa'

const [mode] = location.pathname.split('/').filter(Boolean)
const startedAt = performance.now()

function nieaktywna(text = 'Ten link jest nieaktywny. Skontaktuj się z osobą, od której go dostałeś.'): void {
  ustawNaglowek(strefa, 'Link jest nieaktywny')
  show(card(element('p', text)))
}

/** Null when the server cannot answer now: that says nothing about the link, or about who is signed in. */
async function load<Answer extends object>(path: string) {
  const loaded = await askAndWait<Answer>(path).catch(() => null)
  return loaded && loaded.status !== 429 && loaded.status < 500 ? loaded : null
}

const cutOff = () => show(card(messageBox('error', 'Brak połączenia. Odśwież stronę.')))

async function laduj(next: Ekran): Promise<boolean> {
  const loaded = await load<DaneStrefy>(zoneUrl('lista'))
  if (!loaded) return false
  if (loaded.status === 401 || !loaded.answer.ok) {
    ekranLogowania(undefined, next)
    return true
  }
  const dane = loaded.answer as DaneStrefy
  ustawNaglowek(strefa, strefa, dane.biuro)
  next({ dane, laduj, wyloguj: ekranLogowania })
  return true
}

async function openZone(): Promise<void> {
  if (!(await laduj(ekranGlowny))) cutOff()
}

function ekranLogowania(message?: string, next: Ekran = ekranGlowny): void {
  ustawNaglowek(strefa, 'Zaloguj się')
  const result = resultArea()
  const send = button(
    'Wyślij kod SMS',
    () =>
      whileWaiting(send, result, async () => {
        const { answer } = await askAndWait('/api/polecam/logowanie', { krok: 'wyslij', k })
        if (answer.ok) {
          ekranKodu(answer.message, next)
          return true
        }
        result.say('error', answer.message || 'Nie udało się wysłać kodu.')
      }),
    'primary',
  )
  show(
    card(
      element('h2', 'Witaj w Strefie Polecającego'),
      element(
        'p',
        'Tu przekażesz kontakty osób, które chcą porozmawiać o ubezpieczeniu, i sprawdzisz, na jakim etapie są Twoje polecenia.',
      ),
      element('p', 'Żeby się zalogować, wyślemy kod SMS na numer telefonu zapisany w biurze. Sam link nie wystarczy.'),
      ...(message ? [messageBox('error', message)] : []),
      send,
      result.area,
    ),
  )
}

function ekranKodu(
  message = 'Jeśli link jest aktywny, wysłaliśmy kod SMS. Kod jest ważny 10 minut.',
  next: Ekran,
): void {
  const result = resultArea()
  const kodSms = codeField()
  const signIn = button('Zaloguj', undefined, 'primary')
  let isSignedIn = false
  const form = element('form', [kodSms, signIn])
  form.noValidate = true
  form.addEventListener('submit', (event) => {
    event.preventDefault()
    void whileWaiting(signIn, result, async () => {
      if (!isSignedIn) {
        const request = { krok: 'potwierdz', k, kodSms: kodSms.value.trim() }
        const { answer } = await askAndWait('/api/polecam/logowanie', request)
        if (!answer.ok) return result.say('error', answer.message || 'Nie udało się zalogować.')
        isSignedIn = true
      }
      // What he was typing waits in `next`, and would go with the page.
      return (await laduj(next)) || result.say('error', noConnection)
    })
  })
  show(
    card(
      element('h2', 'Wpisz kod z SMS'),
      element('p', message),
      form,
      button('Wyślij kod jeszcze raz', () => ekranLogowania(undefined, next)),
      result.area,
    ),
  )
  kodSms.focus()
}

async function openForm(): Promise<void> {
  const loaded = await load<StronaKlienta>(`/api/polecam/strona?t=klient&k=${encodeURIComponent(k)}`)
  if (!loaded) return cutOff()
  if (loaded.answer.ok) ekranKlienta(k, startedAt, loaded.answer)
  else nieaktywna(loaded.answer.message)
}

if (!/^[0-9a-hjkmnp-tv-z]{12}$/.test(k)) nieaktywna()
else if (mode === 'p') void openForm()
else void openZone()
