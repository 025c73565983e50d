// What the server says to whoever asks it, in his language. `translate` stays Polish, for what is stored.
import { AsyncLocalStorage } from 'node:async_hooks'
import type { FastifyRequest } from 'fastify'
import { DEFAULT_LANGUAGE, isLanguageCode, type LanguageCode, languageHeader, languageOf } from '@/core/texts/languages'
import { type Translate, translateInto } from '@/core/texts/text'

const spoken = new AsyncLocalStorage<LanguageCode>()

export function speaking<R>(language: unknown, run: () => R): R {
  return spoken.run(isLanguageCode(language) ? language : DEFAULT_LANGUAGE, run)
}

/** Runs what answers this request. One that names no language, as from the public pages, is answered in Polish. */
export function answering<R>({ headers }: Pick<FastifyRequest, 'headers'>, run: () => R): R {
  return speaking(headers[languageHeader], run)
}

export function languageOfCaller(): LanguageCode {
  return spoken.getStore() ?? DEFAULT_LANGUAGE
}

export const say: Translate = (key, values) => translateInto(languageOfCaller(), key, values)

/** For what reaches somebody else, or later: a push, a mail. */
export function sayTo(person: { language?: string } | null | undefined): Translate {
  const language = languageOf(person?.language).code
  return (key, values) => translateInto(language, key, values)
}
