import { translateKeyPair } from '@/core/texts/text'

type Group = 'forma' | 'obszar' | 'ryzyko' | 'sytuacja' | 'okres' | 'budzet' | 'decyzjaKrotko'

/** The catalogue's Polish label, until the language of the screen has its own. */
export function tekstSlownikaApk(group: Group, code: string, label: string): string {
  return translateKeyPair({ k: `sek.apkSlownik.${group}.${code.replace('.', '_')}`, pl: label })
}
