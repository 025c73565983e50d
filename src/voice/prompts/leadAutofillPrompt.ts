import { aiLanguageRule } from '@/core/ai/aiText'
import { saidWords } from '@/core/ai/personalData'

export function leadAutofillPrompt(description: string): string {
  return `Jesteś precyzyjnym automatem do wypełniania formularzy CRM. Przypisujesz wartości do kluczy według słów wyzwalających.

TEKST DO ANALIZY: "${saidWords(description)}"

MAPOWANIE:
1. "Imię i nazwisko" albo po prostu początek notatki -> name
2. "Miejsce pracy" lub "Zawód" -> job
3. "Skojarzenie" lub "Relacja" -> extraInfo (TYLKO konkretna osoba lub kontakt, który polecił klienta, np. czyjś krewny, polecenie od sąsiada, kolega żony z pracy)
4. "Wiek" lub "Data urodzenia" -> age
5. "Produkt", "Oferta" lub "Szuka" -> product
6. "Składka", "Kwota" lub "Płaci" -> premium
7. "Telefon" lub "Numer" -> phone
8. "Email" -> email
9. "Adres" -> address

ZASADY:
- Po "Skojarzenie:" do extraInfo trafia wyłącznie powiązana osoba.
- "Składka dwieście złotych miesięcznie" to premium "200". Składka jest zawsze miesięczna: "1200 złotych rocznie" to premium "100".
- extraInfo nie jest workiem na wszystko. Ogólne uwagi o zainteresowaniach, potrzebach lub sytuacji klienta wpisz do message, a jeśli wskazują rodzaj polisy, do product.
- Niczego, co trafiło do pól powyżej, nie powtarzaj w message.
- message zostaje puste, chyba że coś nie pasuje do żadnego słowa wyzwalającego: to domyślne miejsce na dodatkowe uwagi.

Zwróć czysty JSON:
{"name":"","job":"","extraInfo":"","age":"","product":"","premium":"","phone":"","email":"","address":"","clientType":"Osoba","message":""}${aiLanguageRule()}`
}
