import type { Advice } from './askTrainer'
import { keepAnswer } from './keptAdvice'

const underWay = new Map<string, Promise<Advice<object>>>()

/** The answer is kept even when its window was closed meanwhile, and a window opened again waits for the same one. */
export function askOnce<Answer extends object>(
  key: string,
  generate: () => Promise<Advice<Answer>>,
): Promise<Advice<Answer>> {
  const asking = underWay.get(key) ?? askAndKeep(key, generate).finally(() => underWay.delete(key))
  underWay.set(key, asking)
  return asking as Promise<Advice<Answer>>
}

async function askAndKeep(key: string, generate: () => Promise<Advice<object>>): Promise<Advice<object>> {
  try {
    const advice = await generate()
    if (advice.answer) keepAnswer(key, advice.answer)
    return advice
  } catch (error) {
    console.error('[KELVO AI] Błąd odczytu danych dla trenera:', error)
    return { answer: null }
  }
}
