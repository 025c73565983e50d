/** What an office starts from until it has an agreement of its own. */
export const wbudowanyWzorUmowy = `UMOWA O PRZEKAZYWANIU DANYCH KONTAKTOWYCH (POLECENIE)

Ten tekst jest wzorem do akceptacji przez prawnika biura. Przed użyciem biuro powinno sprawdzić go ze swoim prawnikiem. KELVO udostępnia wzór jako punkt wyjścia i nie świadczy usług prawnych.

Umowa zawarta dnia {data} między:
1) {biuro}, w imieniu którego działa {agent} (dalej: Agent),
a
2) {polecajacy} (dalej: Polecający).

§ 1. Przedmiot umowy

1. Polecający przekazuje Agentowi dane kontaktowe osób, które mogą być zainteresowane rozmową o ubezpieczeniu i zgodziły się na telefon od Agenta.

2. Polecający przekazuje wyłącznie: imię, nazwisko, numer telefonu, adres e-mail (jeśli jest znany), miejscowość i ogólny temat rozmowy, na przykład życie, dom, auto albo firma.

3. Po przekazaniu kontaktu wszystkie rozmowy z tą osobą prowadzi Agent.

§ 2. Czego Polecający nie robi

1. Polecający nie doradza, nie przedstawia ofert, nie porównuje ubezpieczeń, nie omawia ich warunków i nie pośredniczy w zawieraniu umów.

2. Polecający nie zbiera i nie przekazuje danych o zdrowiu, majątku ani finansach. W notatce do polecenia nie podaje danych o zdrowiu.

3. Polecający nie składa oświadczeń w imieniu Agenta ani zakładu ubezpieczeń i nie przyjmuje od klientów pieniędzy ani dokumentów.

4. Polecający upewnia się, że polecana osoba wie o przekazaniu kontaktu i zgadza się na telefon. Potwierdza to oświadczeniem przy każdym poleceniu.

§ 3. Wynagrodzenie

1. Za każde polecenie zgodne z umową Polecający otrzymuje wynagrodzenie: {wynagrodzenie_zdanie}.

2. Warunek wypłaty: {warunek}.

3. Wynagrodzenie należy się, gdy Agent potwierdzi w systemie spełnienie warunku. Agent może odmówić wypłaty, gdy klient odstąpi od umowy, zażąda zwrotu składki w ustawowym terminie odstąpienia albo gdy kontakt był już znany biuru.

4. Zmiana wynagrodzenia wymaga nowej wersji umowy i ponownej akceptacji. Dotyczy poleceń przekazanych po tej akceptacji.

5. Wypłata następuje przelewem na zasadach uzgodnionych przez strony. Każda strona sama rozlicza swoje podatki.

§ 4. Dane osobowe osób polecanych

1. Polecający przekazuje dane za wiedzą i zgodą tych osób na kontakt telefoniczny.

2. Administratorem przekazanych danych jest Agent. Przy pierwszej rozmowie informuje on polecaną osobę, skąd ma jej dane i w jakim celu.

3. Polecający nie przechowuje kopii danych dłużej, niż wymaga tego rozliczenie, i nie używa ich w żadnym innym celu.

§ 5. Dane osobowe Polecającego (klauzula informacyjna)

1. Administratorem danych Polecającego jest {biuro}.

2. Przetwarzane są: imię i nazwisko, telefon, adres e-mail oraz, gdy to potrzebne, nazwa firmy i NIP.

3. Cele i podstawy: wykonanie umowy (art. 6 ust. 1 lit. b RODO), obowiązki podatkowe i rachunkowe (lit. c) oraz ustalenie, dochodzenie i obrona roszczeń (lit. f).

4. Dane są przechowywane przez czas trwania umowy, a potem do upływu terminów podatkowych i przedawnienia roszczeń.

5. Polecający ma prawo dostępu do danych, ich sprostowania, usunięcia, ograniczenia i przeniesienia, prawo sprzeciwu oraz skargi do Prezesa Urzędu Ochrony Danych Osobowych.

6. Podanie danych jest dobrowolne, ale potrzebne do zawarcia umowy. Biuro korzysta z systemu KELVO jako podmiotu przetwarzającego.

§ 6. Poufność

1. Polecający zachowuje w poufności to, czego dowie się w związku z umową, w szczególności dane osób polecanych, sposób pracy Agenta i warunki finansowe.

2. Obowiązek poufności trwa także po zakończeniu umowy.

§ 7. Czas trwania i wypowiedzenie

1. Umowa jest zawarta na czas nieokreślony.

2. Każda strona może ją zakończyć w każdej chwili, bez podania przyczyny i ze skutkiem natychmiastowym, e-mailem albo SMS-em. Agent może w każdej chwili przestać przyjmować polecenia.

3. Polecenia przekazane przed zakończeniem umowy są rozliczane zgodnie z § 3.

§ 8. Postanowienia końcowe

1. Umowa nie tworzy stosunku pracy, spółki ani pełnomocnictwa. Polecający nie jest agentem ubezpieczeniowym ani pośrednikiem.

2. Zmiany umowy wymagają formy dokumentowej: e-maila albo akceptacji w systemie.

3. W sprawach nieuregulowanych stosuje się Kodeks cywilny.

4. Polecający akceptuje umowę elektronicznie, kodem otrzymanym SMS-em. System zapisuje datę akceptacji i skrót treści, który dowodzi, jaka wersja została zaakceptowana.

Ten tekst jest wzorem do akceptacji przez prawnika biura.
`
