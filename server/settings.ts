// The installation's settings, from the environment or `.env`. The README lists them.
import { resolve } from 'node:path'
import { z } from 'zod'
import { isLocalAddress } from '@/core/texts/links'
import type { PublicSettings } from '@/core/settings'
import { vendors } from './providers/ai/vendors'
import { StartError } from './startError'

const count = (fallback: number) => z.coerce.number().int().min(0).default(fallback).describe('a whole number')
const text = z.string().optional()
const address = z.url({ protocol: /^https?$/ }).transform((url) => url.replace(/\/+$/, ''))
const optionalAddress = address.optional().describe('an http or https address')
const password = z.string().min(8).optional().describe('at least 8 characters long')
const emailList = z
  .string()
  .transform((list) => list.split(',').map((email) => email.trim().toLowerCase()))
  .pipe(z.array(z.email()))

/** What others read from the environment: Node.js, the build and the tests. */
const systemSettings = /^(NODE_|npm_|BUILD_DIR$|CHROMIUM$|PATH$|TZ$|HTTPS?_PROXY$|NO_PROXY$)/i

const schema = z.object({
  PORT: z.coerce.number().int().min(0).max(65535).default(3000).describe('a number from 0 to 65535'),
  HOST: z.string().default('0.0.0.0'),
  DATA_DIR: z
    .string()
    .default('./data')
    .transform((folder) => resolve(folder)),
  DATABASE_URL: z
    .url({ protocol: /^postgres(ql)?$/ })
    .optional()
    .describe('a postgres:// address'),
  PUBLIC_URL: optionalAddress,
  TRUSTED_PROXIES: count(0),
  SHELL_ORIGINS: z
    .string()
    .default('capacitor://localhost,https://localhost')
    .transform((list) => list.split(',').map((origin) => origin.trim())),
  LOG_LEVEL: z.enum(['silent', 'error', 'warn', 'info']).default('warn').describe('silent, error, warn or info'),

  APP_ID: z
    .string()
    .regex(/^[\w-]+$/)
    .default('ubahw-mpi-vurb')
    .describe('letters, digits and dashes'),
  SUPER_ADMIN_EMAILS: emailList.prefault('owner@kelvo.example').describe('e-mail addresses with commas between them'),
  PITCH_MODE_ACCOUNTS: emailList.default([]).describe('e-mail addresses with commas between them'),
  OWNER_PASSWORD: password,
  DEMO_PASSWORD: password,
  ACCOUNTS_SECRET: z.string().min(32).optional().describe('at least 32 characters long'),
  ACTIVATION_MASTER_CODE: z
    .string()
    .regex(/^\d{6}$/)
    .optional()
    .describe('six digits'),
  IDENTITY_PROVIDER_URL: optionalAddress,
  IDENTITY_CLIENT_ID: text,
  IDENTITY_CLIENT_SECRET: text,

  SUPPORT_EMAIL: z.email().default('support@kelvo.example').describe('an e-mail address'),
  SUPPORT_PHONE: text,
  HEAD_OFFICE_ID: z.string().default('kelvo-main'),
  LOGO_URL: optionalAddress,
  AGENCY_LOGO_URL: optionalAddress,
  BRAND_LINE: text,
  WEBSITE_URL: optionalAddress,
  TERMS_URL: optionalAddress,
  PRIVACY_URL: optionalAddress,
  REGISTRATION_URL: optionalAddress,
  /** The clients' portal, which is no part of this system. */
  CLIENT_PORTAL_URL: optionalAddress,
  MAPS_URL: optionalAddress,

  TEST_PROVIDERS: z.stringbool().default(false).describe('1 or 0'),
  OUTBOX: z.enum(['on', 'off']).default('on').describe('on or off'),
  AI_DEFAULT_MODEL: text,
  AI_MODEL_MAP: text,
  SPEECH_KEY: text,
  SPEECH_URL: address.prefault('https://api.openai.com/v1/audio/transcriptions').describe('an http or https address'),
  SPEECH_MODEL: z.string().default('whisper-1'),
  SMS_URL: address.prefault('https://api.smsapi.pl').describe('an http or https address'),
  SMS_KEY: text,
  SMS_SENDER: text,
  /** In grosze, taken from the sender's SMS balance; 0 asks for none. */
  SMS_PRICE: count(13),
  SMTP_URL: z
    .url({ protocol: /^smtps?$/ })
    .optional()
    .describe('an smtp:// or smtps:// address'),
  MAIL_FROM: z.email().optional().describe('an e-mail address'),
  REGISTRY_KEY: text,
  SEARCH_URL: optionalAddress,
  SEARCH_KEY: text,
  GEOCODER_URL: optionalAddress,
  GEOCODER_KEY: text,
  PUSH_KEY_FILE: text,
  CALENDAR_CLIENT_ID: text,
  CALENDAR_CLIENT_SECRET: text,

  LIMIT_SIGN_IN_FAILURES: count(5),
  LIMIT_SIGN_IN_FAILURES_PER_ORIGIN: count(50),
  LIMIT_CODE_TRIES: count(5),
  LIMIT_CODES_PER_HOUR: count(5),
  /** By network address, which everybody at a counter or a job fair shares. */
  LIMIT_PUBLIC_FORMS_PER_HOUR: count(150),
  /** By network address too; a usual CV is too small to count. */
  LIMIT_APPLICATION_MEGABYTES_PER_DAY: count(500),
  LIMIT_CV_HINTS_PER_HOUR: count(150),
  LIMIT_JOB_ADS_PER_DAY: count(20),
  LIMIT_RECRUITMENT_MAILS_PER_DAY: count(100),
  LIMIT_AI_PER_DAY: count(3000),
  LIMIT_TRANSCRIPTIONS_PER_DAY: count(5000),
  LIMIT_RESEARCH_PER_DAY: count(30),
  LIMIT_REGISTRY_PER_DAY: count(200),
  LIMIT_ACCOUNTS_PER_DAY: count(20),
  LIMIT_USER_SEARCHES_PER_HOUR: count(30),
  LIMIT_MAILS_PER_DAY: count(100),
  LIMIT_PANEL_INVITATIONS_PER_DAY: count(50),
  LIMIT_LETTERS_PER_DAY: count(200),
  LIMIT_FREE_SMS_PER_DAY: count(50),
  LIMIT_PUSHES_PER_DAY: count(300),
  LIMIT_OWNER_MAILS_PER_DAY: count(3000),
})

export type Settings = z.output<typeof schema> & {
  PUBLIC_URL: string
  /** From `AI_KEY_<VENDOR>`, by the vendor's name in lower case. */
  aiKeys: Record<string, string>
}

export type Environment = Record<string, string | undefined>

export function readSettings(environment: Environment): Settings {
  const given = Object.entries(environment).filter((entry): entry is [string, string] => Boolean(entry[1]))
  const parsed = schema.safeParse(Object.fromEntries(given))
  if (!parsed.success) {
    const name = parsed.error.issues[0].path[0] as keyof typeof schema.shape
    throw new StartError(`The setting ${name} must be ${schema.shape[name].description}.`)
  }

  const PUBLIC_URL = parsed.data.PUBLIC_URL ?? `http://localhost:${parsed.data.PORT}`
  if (parsed.data.TEST_PROVIDERS && !isLocalAddress(PUBLIC_URL)) {
    throw new StartError('The setting TEST_PROVIDERS is only allowed while PUBLIC_URL is a local address.')
  }
  const aiKeys = Object.keys(vendors).flatMap((vendor) => {
    const key = environment[`AI_KEY_${vendor.toUpperCase()}`]
    return key ? [[vendor, key]] : []
  })
  return { ...parsed.data, PUBLIC_URL, aiKeys: Object.fromEntries(aiKeys) }
}

/** Names in `.env` that mean nothing here, such as misspelt ones. */
export function unknownSettings(names: readonly string[]): string[] {
  const aiKeys = Object.keys(vendors).map((vendor) => `AI_KEY_${vendor.toUpperCase()}`)
  return names.filter((name) => !(name in schema.shape || aiKeys.includes(name) || systemSettings.test(name)))
}

/** What only the local outbox keeps is not sent. */
export const sendsMail = ({ TEST_PROVIDERS, SMTP_URL }: Settings) => TEST_PROVIDERS || Boolean(SMTP_URL)
export const sendsSms = ({ TEST_PROVIDERS, SMS_KEY }: Settings) => TEST_PROVIDERS || Boolean(SMS_KEY)
export const sendsPushes = ({ TEST_PROVIDERS, PUSH_KEY_FILE }: Settings) => TEST_PROVIDERS || Boolean(PUSH_KEY_FILE)

export function publicSettingsOf(settings: Settings): PublicSettings {
  return {
    appId: settings.APP_ID,
    publicUrl: settings.PUBLIC_URL,
    formerUrls: [],
    functionsBaseUrl: '/fn',
    leadHubFunctionsBase: '/fn',
    superAdminEmails: settings.SUPER_ADMIN_EMAILS,
    supportAddress: settings.SUPPORT_EMAIL,
    supportPhone: settings.SUPPORT_PHONE ?? '',
    headOfficeId: settings.HEAD_OFFICE_ID,
    logoUrl: settings.LOGO_URL ?? '/logo.svg',
    agencyLogoUrl: settings.AGENCY_LOGO_URL ?? '',
    brandLine: settings.BRAND_LINE ?? '',
    websiteUrl: settings.WEBSITE_URL ?? '',
    termsUrl: settings.TERMS_URL ?? '',
    privacyUrl: settings.PRIVACY_URL ?? '',
    registrationUrl: settings.REGISTRATION_URL ?? '',
    mapsUrl: settings.MAPS_URL ?? 'https://www.google.com',
    hasIdentityProvider: Boolean(settings.IDENTITY_PROVIDER_URL && settings.IDENTITY_CLIENT_ID),
    hasGeocoder: Boolean(settings.GEOCODER_URL),
    hasAi: settings.TEST_PROVIDERS || Object.keys(settings.aiKeys).length > 0,
    hasMail: sendsMail(settings),
    hasSms: sendsSms(settings),
    hasPush: sendsPushes(settings),
    hasOutbox: settings.OUTBOX === 'on',
    clientPortalUrl: settings.CLIENT_PORTAL_URL ?? '',
    guideVideos: [],
  }
}
