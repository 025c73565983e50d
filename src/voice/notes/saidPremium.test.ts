/*
 * Pairs spoken words and the amount taken from them with what a card stores: a monthly or a yearly
 * premium, or the amount alone where no period belongs to it. The rows cover several languages,
 * shortened forms, and words holding two figures or a period that tells of something else.
 */
import { expect, test } from 'vitest'
import { premiumAsSaid } from './saidPremium'

// A quarter's 300 is stored as 300 * 4 = 1200 a year, a half-year's 600 as 600 * 2. The amount
// picks the figure, so the same sentence gives 110 a month or 1200 a year. In "150 zł, umowa
// roczna" the comma ends the clause, while one lone word behind it, as in "1200 zł, rocznie",
// still counts.
test.each([
  ['składka 1200 zł rocznie', 1200, ['1200', 'roczna']],
  ['Chce płacić 1 200 zł na rok, polisa na życie', 1200, ['1200', 'roczna']],
  ['roczna składka to 1.200 zł', 1200, ['1200', 'roczna']],
  ['1200zł/rok', 1200, ['1200', 'roczna']],
  ['płaci 289,50 zł miesięcznie, umowa na rok', 289.5, ['289.50', 'miesięczna']],
  ['300 zł kwartalnie', 300, ['1200', 'roczna']],
  ['600 zł półrocznie', 600, ['1200', 'roczna']],
  ['1200 zł rocznie, czyli 100', 100, ['100', undefined]],
  ['zamiast 1200 rocznie woli 110 miesięcznie', 110, ['110', 'miesięczna']],
  ['zamiast 1200 rocznie woli 110 miesięcznie', 1200, ['1200', 'roczna']],
  ['Składka 1200 zł, rocznie. Oddzwonić', 1200, ['1200', 'roczna']],
  ['1200 zł płatne raz w roku', 1200, ['1200', 'roczna']],
  ['zmień składkę na tysiąc dwieście rocznie', 1200, ['1200', 'roczna']],
  ['110 zł/mc', 110, ['110', 'miesięczna']],
  ['składka 150 zł, umowa roczna', 150, ['150', undefined]],
  ['od przyszłego roku składka 200 zł', 200, ['200', undefined]],
  ['składka 150 zł, oddzwonić za rok', 150, ['150', undefined]],
  ['wants to pay 1,200 a year', 1200, ['1200', 'roczna']],
  ['1200 € im Jahr', 1200, ['1200', 'roczna']],
  ['Płaci za rok 1200 zł', 1200, ['1200', 'roczna']],
  ['zahlt im Jahr etwa 1200 Euro', 1200, ['1200', 'roczna']],
  ['Zahlt für ein Jahr 1200 Euro', 1200, ['1200', 'roczna']],
  ['Oddzwonić za rok. 150 zł składki', 150, ['150', undefined]],
  ['zahlt 300 Euro vierteljährlich', 300, ['1200', 'roczna']],
  ['300 Euro alle 3 Monate', 300, ['1200', 'roczna']],
  ['płaci 600 zł co sześć miesięcy', 600, ['1200', 'roczna']],
  ['600 twice a year', 600, ['1200', 'roczna']],
  ['Die Jahresprämie beträgt 960 Euro', 960, ['960', 'roczna']],
  ['85 Euro, Jahresvertrag', 85, ['85', undefined]],
  ['pays 1200 per annum', 1200, ['1200', 'roczna']],
  ['1.200 € p.a.', 1200, ['1200', 'roczna']],
  ["1200 euro all'anno", 1200, ['1200', 'roczna']],
])('of "%s" the premium %d is stored as %j', (words, amount, [stored, premiumType]) => {
  // Without a period the result holds the amount alone, so the card's own premium type is not
  // overwritten.
  expect(premiumAsSaid(words, amount!)).toEqual({ amount: stored, ...(premiumType && { premiumType }) })
})
