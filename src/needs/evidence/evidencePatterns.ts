// The words that speak for a need or a situation, in texts folded by `foldForMatch`.

const dwelling = 'dom|mieszkan|nieruchom|lokal'
const liability = String.raw`\boc\b|odpowiedzialn`
const journeys = String.raw`wyjazd|wyjezdz|podroz|wakacj|zagranic|za granic|urlop|wylot|samolot|wycieczk|\b(?:leca|lece|leci|lecimy)\b|\blecial`

const risks: Record<string, string> = {
  'zycie.smierc': String.raw`zyci|smierc|zgon|rodzin|kredyt|zabezpiecz|grupow|bliskich|malzon|zon[aey]|meza?\b|dzieci|dzieck`,
  'zycie.powazneZachorowanie': String.raw`zachorow|chorob|nowotw|rak\b|zawal|udar`,
  'zycie.niezdolnosc': String.raw`niezdoln|inwalid|niepelnospr|renta|renty|utrat\w* (?:prac|zarob|dochod)`,
  'zycie.szpital': 'szpital',
  'zycie.operacje': 'operac|zabieg|chirurg',
  'zycie.dzieci': 'dzieci|dzieck|syn|cork|coru',
  'zdrowie.opieka': String.raw`medycz|lekarz|wizyt|badan|abonament|pakiet\w* zdrow|opiek\w* zdrow|luxmed|medicover|enel`,
  'zdrowie.leczenie': 'leczen|terapi|klinik|zagranic|za granic',
  'nnw.nnw': 'nnw|wypad|nieszczesl|uraz|zlaman',
  'nnw.nnwSzkolne': 'szkol|przedszkol|nnw',
  'majatek.mury': `${dwelling}|budyn`,
  'majatek.ruchomosci': `ruchomos|wyposaz|sprzet|mebl|${dwelling}`,
  'majatek.kradziez': `kradz|wlaman|${dwelling}`,
  'majatek.ocPrywatne': `${liability}|sasiad|${dwelling}`,
  'majatek.assistanceDom': `assistance|hydraulik|slusarz|${dwelling}`,
  'komunikacja.oc': `${liability}|samoch|auto|pojazd|komunikac|ciezarow|motocykl|ciagnik`,
  'komunikacja.ac': String.raw`\bac\b|autocasco|casco`,
  'komunikacja.nnwKierowcy': 'nnw|kierowc|pasazer',
  'komunikacja.assistance': String.raw`assistance|holowan|pomoc\w* drog|lawet`,
  'komunikacja.szyby': 'szyb',
  'podroz.kosztyLeczenia': `${journeys}|turyst|leczen`,
  'podroz.bagaz': 'bagaz|walizk',
  'podroz.ocPodroz': liability,
  'podroz.sport': 'sport|nart|nurk|wspinacz|surf|skok',
  'firma.ocDzialalnosci': `${liability}|dzialalnos|firm`,
  'firma.ocZawodowe': String.raw`oc zawodow|odpowiedzialn\w* zawodow|odpowiedzialn\w* cywiln\w* zawodow|ubezpieczen\w* zawodow`,
  'firma.mienie': String.raw`mieni|maszyn|sprzet|magazyn|lokal|biur|towar|sklep|hal[ai]\b`,
  'firma.pracownicy': 'pracownik|zalog|grupow|zespol|zatrudni',
  'firma.flota': String.raw`flot|ciezarow|tir\b|dostawcz|pojazd|samoch|auto|ciagnik|naczep|firmow|bus\b`,
  'rolne.ocRolnika': String.raw`rolnik|gospodarstw|\boc\b`,
  'rolne.budynkiRolne': 'budyn|stodol|obor|gospodarstw|chlew',
  'rolne.uprawy': 'upraw|zwierz|bydl|plon|zbior|grad|zboz',
}

export const wzorceRyzykApk = new Map(Object.entries(risks).map(([key, words]) => [key, new RegExp(words)]))

/** Visiting somebody's home, or renting one, does not make the client an owner. */
const notOwned = String.raw`\b(?:u|w|do|z|przed) (?:(?:klient\w*|pan\w*|nich|niego|niej) (?:w )?)?domu\b|wynaj|najem|najm|stancj`

export const situationTagPatterns = new Map(
  Object.entries({
    partner: String.raw`zon[aey]?\b|zonie|meza|mezem|malzon|partner|narzeczon|zwiazk|maz\b`,
    dzieci: 'dzieci|dzieck|syn|cork|coru',
    kredyt: 'kredyt|hipotek',
    dom: `^(?!.*(?:${notOwned})).*(?:${dwelling}|budyn)`,
    samochod: String.raw`samoch|auto|pojazd|ciezarow|motocykl|ciagnik|\b[oa]c\b`,
    etat: String.raw`etat|pracuje|zatrudnion|\bumow\w* o prace`,
    firma: 'firm|dzialalnos|wlasciciel|przedsiebior|spolk|jdg',
    rolnik: 'rolni|gospodarstw',
    podroze: journeys,
    emeryt: 'emeryt',
  }).map(([tag, words]) => [tag, new RegExp(words)]),
)
