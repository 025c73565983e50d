import { expect, test } from 'vitest'
import { foldAccents, foldForMatch, foldHintText, normalizujTekstOwu, slugNazwy, toPdfAscii } from './foldText'

test.each([
  [foldAccents, 'ŻÓŁW, Müller', 'zolw, muller'],
  [foldForMatch, ' Łódź-Müller!  2 ', 'lodz muller 2'],
  [foldHintText, 'Łódź-Müller', 'lodz m ller'],
  [normalizujTekstOwu, 'Ubez- \r\n pie-\nczenie: Müller, a-\nb', 'ubezpieczenie müller a b'],
  [slugNazwy, 'Łódź Serwis & Syn!', 'odz-serwis-syn'],
  [toPdfAscii, 'Łódź – 🚀 Śląsk, Yılmaz', 'Lodz   Slask, Yilmaz'],
  [toPdfAscii, 'Гнатюк В’ячеслав, Згурський', 'Hnatiuk Viacheslav, Zghurskyi'],
  [toPdfAscii, 'Щерев Андрей, Παπαδοπούλου Άννα', 'Shterev Andrey, Papadopoulou Anna'],
] as const)('%o turns %j into "%s"', (folder, text, folded) => {
  expect(folder(text)).toBe(folded)
})
