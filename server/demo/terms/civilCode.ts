/** What the Civil Code says of insurance, as far as clients ask. */
export const civilCode: readonly (readonly [article: number, text: string])[] = [
  [
    805,
    '§ 1. Przez umowę ubezpieczenia ubezpieczyciel zobowiązuje się, w zakresie działalności swego przedsiębiorstwa, spełnić określone świadczenie w razie zajścia przewidzianego w umowie wypadku, a ubezpieczający zobowiązuje się zapłacić składkę.',
  ],
  [
    813,
    '§ 1. Składkę oblicza się za czas trwania odpowiedzialności ubezpieczyciela. W przypadku wygaśnięcia stosunku ubezpieczenia przed upływem okresu na jaki została zawarta umowa, ubezpieczającemu przysługuje zwrot składki za okres niewykorzystanej ochrony ubezpieczeniowej.',
  ],
  [
    817,
    '§ 1. Ubezpieczyciel obowiązany jest spełnić świadczenie w terminie trzydziestu dni, licząc od daty otrzymania zawiadomienia o wypadku.',
  ],
  [
    818,
    '§ 1. Umowa ubezpieczenia lub ogólne warunki ubezpieczenia mogą przewidywać, że ubezpieczający ma obowiązek w określonym terminie powiadomić ubezpieczyciela o wypadku.',
  ],
  [819, '§ 1. Roszczenia z umowy ubezpieczenia przedawniają się z upływem lat trzech.'],
]
