// What all screens of this page stand in.
import { askServer, button, element, messageBox, type MessageTone } from '@/ui/plainPage/plainPage'

export const strefa = 'Strefa Polecającego'
export const noConnection = 'Brak połączenia. Spróbuj ponownie.'

/** The code in the page's address. */
export const k = (location.pathname.split('/').filter(Boolean)[1] ?? '').toLowerCase()

/** What only the referrer of this link may ask for, whoever else has signed in on the device. */
export const zoneUrl = (path: string, query = ''): string => `/api/polecam/${path}?k=${encodeURIComponent(k)}${query}`

export interface Biuro {
  nazwa?: string
  logo?: string
}

const content = document.querySelector<HTMLElement>('#content')!
const label = document.querySelector('#label')!
const heading = document.querySelector('#heading')!
const logo = document.querySelector<HTMLImageElement>('#logo')!

export function ustawNaglowek(text: string, title: string, biuro?: Biuro): void {
  label.textContent = text
  heading.textContent = biuro?.nazwa || title
  if (/^data:image\/(?:png|jpeg);base64,/.test(biuro?.logo ?? '')) {
    logo.src = biuro?.logo ?? ''
    logo.hidden = false
  }
}

/** The next Tab leads to the first control of the new screen. */
export function show(...parts: Node[]): void {
  content.replaceChildren(...parts)
  scrollTo(0, 0)
  content.focus({ preventScroll: true })
}

/**
 * The screen waits for the answer with its visitor: it would take with it whatever he typed or opened meanwhile, and could
 * not tell him of a failure.
 */
export async function askAndWait<Answer extends object>(path: string, body?: object) {
  const field = document.activeElement
  content.inert = true
  try {
    return await askServer<Answer>(path, body)
  } finally {
    content.inert = false
    if (field instanceof HTMLElement) field.focus({ preventScroll: true })
  }
}

/** Where a screen says how its request went. */
export function resultArea() {
  const area = element('div')
  return {
    area,
    clear: () => area.replaceChildren(),
    say: (tone: MessageTone, text: string) => area.replaceChildren(messageBox(tone, text)),
  }
}

export type Result = ReturnType<typeof resultArea>

/** The button waits for the answer. When it comes, `done` says whether the screen has changed. */
export async function whileWaiting(
  pressed: HTMLButtonElement,
  { clear, say }: Result,
  request: () => Promise<boolean | void>,
): Promise<void> {
  pressed.disabled = true
  clear()
  const hasLeft = await request().catch(() => say('error', noConnection))
  if (!hasLeft) pressed.disabled = false
}

export function codeField(): HTMLInputElement {
  return element('input', '', 'code', {
    inputmode: 'numeric',
    autocomplete: 'one-time-code',
    maxlength: '6',
    'aria-label': 'Kod z SMS',
  })
}

export function backButton(onClick: () => void): HTMLButtonElement {
  return button('‹ Wróć', onClick, 'back')
}
