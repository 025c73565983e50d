// A client answers a link from his mail. All texts of the question come from the server and are set as plain text.

interface Answer {
  ok?: boolean
  message?: string
  tytul?: string
  juz?: string
  opis?: string
  przycisk?: string
  przyciskNie?: string
}

const token = location.pathname.split('/').filter(Boolean)[1] ?? ''
const heading = document.querySelector('#heading')!
const content = document.querySelector('#content')!

async function ask(body: object): Promise<Answer> {
  const response = await fetch('/api/potwierdz', {
    method: 'POST',
    credentials: 'omit',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify({ ...body, t: token }),
  })
  return response.json().catch(() => ({}))
}

function element<Tag extends keyof HTMLElementTagNameMap>(tag: Tag, text = '', className = '') {
  return Object.assign(document.createElement(tag), { textContent: text, className })
}

function show(...parts: Element[]) {
  const card = element('section', '', 'card')
  card.append(...parts)
  content.replaceChildren(card)
}

function showInactive(text = 'Ten link jest nieaktywny albo wygasł.') {
  heading.textContent = 'Link jest nieaktywny'
  show(element('p', text, 'quiet'))
}

function showThanks(text: string) {
  show(element('h2', 'Dziękujemy'), element('p', text))
}

function showQuestion({ tytul = 'Potwierdzenie', opis, przycisk = 'Potwierdzam', przyciskNie }: Answer) {
  const yes = element('button', przycisk, 'primary')
  const no = element('button', przyciskNie)
  const fault = element('div', '', 'fault')
  const buttons = przyciskNie ? [yes, no] : [yes]
  const setBusy = (isBusy: boolean) => buttons.forEach((button) => (button.disabled = isBusy))

  async function answer(odpowiedz: 'tak' | 'nie') {
    setBusy(true)
    fault.textContent = ''
    try {
      const { ok, message } = await ask({ krok: 'potwierdz', odpowiedz })
      if (ok) return showThanks(message || 'Zapisane.')
      fault.textContent = message || 'Nie udało się zapisać. Spróbuj ponownie.'
    } catch {
      fault.textContent = 'Brak połączenia. Spróbuj ponownie.'
    }
    setBusy(false)
  }
  yes.addEventListener('click', () => void answer('tak'))
  no.addEventListener('click', () => void answer('nie'))
  show(element('h2', tytul), element('p', opis), ...buttons, fault)
}

async function start() {
  if (!/^[\w-]{43}$/.test(token)) return showInactive()
  const question = await ask({ krok: 'info' }).catch(() => null)
  if (!question) return showInactive('Brak połączenia. Spróbuj ponownie za chwilę.')
  if (!question.ok) return showInactive(question.message)
  heading.textContent = question.tytul || 'Potwierdzenie'
  if (!question.juz) return showQuestion(question)
  showThanks(
    question.juz === 'tak'
      ? 'Potwierdzenie zostało już zapisane. Nic więcej nie trzeba robić.'
      : 'Zapisaliśmy Pani/Pana sprzeciw. Nie będziemy się kontaktować.',
  )
}

void start()
