// The SMS that go to clients by themselves. What is stored is the very text that the preview showed.
import { cleanPhone, formatPhone, shortestPhone } from './phoneNumbers'
import type { SmsAutomationSettings, UserProfile } from '../records/user'
import { nameInSms, plainSmsText } from './smsText'
import { translate } from '../texts/text'

export const smsScenarios = ['Welcome', 'NoContact', 'MeetingReminder', 'Birthday', 'PolicyRenewal'] as const
export type SmsScenario = (typeof smsScenarios)[number]
export type SmsTone = 'formal_light' | 'formal_strict'

/** How long one may be. The sender's balance pays for each message that it takes: `smsCount`. */
export const longestSms = 155

export const smsTokens = { agent: '{nazwa_wyswietlana}', full: '{imie_nazwisko}', phone: '{twoj_tel}' } as const

/** The first mark in a text that nothing would fill in. */
export function unknownToken(text: string): string | undefined {
  const known: string[] = Object.values(smsTokens)
  return text.match(/\{+[^{}]*\}+/g)?.find((token) => !known.includes(token))
}

type Values = Record<keyof typeof smsTokens, string>

export function isSmsOn(profile: Pick<UserProfile, `auto${SmsScenario}`>, scenario: SmsScenario): boolean {
  return profile[`auto${scenario}`] === true
}

/** The ready text with its tokens still in place. */
export function readySmsText(scenario: SmsScenario, tone: SmsTone = 'formal_light'): string {
  const strict = tone === 'formal_strict'
  switch (scenario) {
    case 'Welcome':
      return translate(strict ? 'settings.smsTplWelcomeStrict' : 'settings.smsTplWelcomeLight', smsTokens)
    case 'NoContact':
      return translate(strict ? 'settings.smsTplNoContactStrict' : 'settings.smsTplNoContactLight', smsTokens)
    case 'MeetingReminder':
      return translate(strict ? 'settings.smsTplMeetingStrict' : 'settings.smsTplMeetingLight', smsTokens)
    case 'Birthday':
      return translate(strict ? 'settings.smsTplBirthdayStrict' : 'settings.smsTplBirthdayLight', smsTokens)
    case 'PolicyRenewal':
      return translate(strict ? 'settings.smsTplRenewalStrict' : 'settings.smsTplRenewalLight', smsTokens)
  }
}

const formerWords = 'Próbowałem się dodzwonić.'

/** The text that the agent has chosen, with its tokens. */
export function smsTextOf({ smsTexts, smsTones }: SmsAutomationSettings, scenario: SmsScenario): string {
  const stored = smsTexts?.[scenario]
  if (!stored) return readySmsText(scenario)
  return smsTones?.[scenario] === 'own' ? stored : stored.replace(formerWords, 'Nie udało mi się dodzwonić.')
}

/** Where clients can ring him back; empty while he has not given a whole number. */
export function ownPhone({ phone }: Pick<UserProfile, 'phone'>): string {
  return cleanPhone(phone).length >= shortestPhone ? formatPhone(phone) : ''
}

/** It asks to be rung back, and nobody could. */
export function lacksPhone(text: string, agent: Pick<UserProfile, 'phone'>): boolean {
  return text.includes(smsTokens.phone) && !ownPhone(agent)
}

/** As it is sent and paid. */
export function fillSmsText(text: string, values: Values): string {
  const filled = (Object.keys(smsTokens) as (keyof Values)[]).reduce(
    (result, name) => result.replaceAll(smsTokens[name], nameInSms(values[name], text)),
    text,
  )
  return plainSmsText(filled.replace(/\s+/g, ' ').trim())
}
