import { Check, Plus, Trash2, X as XIcon } from 'lucide-react'
import { useState } from 'react'
import type { RequestConfirm } from '@/ui/confirmRequest'
import { errorMessage } from '@/core/texts/userError'
import { db } from '@/platform/database'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { IconButton } from '@/ui/IconButton'
import { PageSection } from '@/ui/PageSection'
import { TextInput } from '@/ui/TextInput'
import type { ProductBase } from '../analyser/runOwuAnalysis'
import type { ProduktKatalogu } from '../catalogue'
import { dodajProduktOwu, type Log, usunProduktOwu } from './libraryProducts'

export interface LibraryTabProps {
  base: ProductBase
  /** Of the base. */
  products: readonly ProduktKatalogu[]
  reload: () => void
  log: Log
  requestConfirm: RequestConfirm
}

/** Plain character order, which the lists of insurers keep. */
export function companiesOf(products: readonly ProduktKatalogu[]): string[] {
  return [...new Set(products.map(({ company }) => company))].sort()
}

export function ProductsTab(props: LibraryTabProps & { segment: string }) {
  const { base, products, reload, log, segment, requestConfirm } = props
  const [typedCompany, setTypedCompany] = useState('')
  const [pending, setPending] = useState('')
  const [name, setName] = useState('')
  const companies = companiesOf(products)
  const isGroup = base === 'group'

  async function add(company: string) {
    if (!company.trim() || !name.trim()) return
    try {
      await dodajProduktOwu(db, { company, name, base, segment }, log)
      setName('')
      setPending('')
    } catch (error) {
      log(`Błąd: ${errorMessage(error)}`)
    }
    reload()
  }

  async function remove(id: string) {
    await usunProduktOwu(db, id).catch((error: unknown) => log(`Błąd: ${errorMessage(error)}`))
    reload()
  }

  const nameInput = (company: string, hint: string) => (
    <div className="flex gap-2">
      <TextInput
        autoFocus
        aria-label={hint}
        placeholder={hint}
        value={name}
        onChange={setName}
        onEnter={() => void add(company)}
        className="flex-1"
      />
      <Button size="lg" variant="primary" icon={Check} onClick={() => add(company)}>
        Dodaj
      </Button>
    </div>
  )

  return (
    <div className="flex flex-col gap-3">
      <Card title={`Zarejestruj nowe Towarzystwo w Bazie ${isGroup ? 'Grupowej' : 'Indywidualnej'}`}>
        <div className="flex flex-wrap gap-2">
          <TextInput
            aria-label="Nazwa towarzystwa"
            placeholder="Wpisz nazwę firmy (np. Allianz, Generali)..."
            value={typedCompany}
            onChange={setTypedCompany}
            className="min-w-56 flex-1"
          />
          <Button
            size="lg"
            icon={Plus}
            onClick={() => {
              if (!typedCompany) return
              setPending(typedCompany)
              setTypedCompany('')
            }}
          >
            Dodaj do listy
          </Button>
        </div>
      </Card>
      <PageSection title={`Twoja Baza Dokumentacji (${isGroup ? 'Grupowa' : 'Indywidualna'})`}>
        <div className="flex flex-col gap-3">
          {pending && !companies.includes(pending) && (
            <Card title={pending} actions={<IconButton icon={XIcon} label="Zamknij" onClick={() => setPending('')} />}>
              {nameInput(pending, 'Nazwa pierwszego produktu...')}
            </Card>
          )}
          {companies.map((company) => {
            const own = products.filter((product) => product.company === company)
            const isOpen = pending === company
            return (
              <Card
                key={company}
                title={company}
                text={`Produkty: ${own.length}`}
                actions={
                  <Button size="sm" pressed={isOpen} onClick={() => setPending(isOpen ? '' : company)}>
                    {isOpen ? 'Anuluj' : 'Dodaj Produkt'}
                  </Button>
                }
              >
                {isOpen && nameInput(company, 'Nazwa nowego produktu dla tej firmy...')}
                <ul className="mt-2 grid grid-cols-3 gap-2 narrow:grid-cols-1">
                  {own.map((product) => (
                    <li key={product.id} className="flex items-center gap-1 rounded-lg bg-fill py-1 pr-1 pl-3">
                      <span className="min-w-0 flex-1 wrap-anywhere">{product.name}</span>
                      <IconButton
                        size="sm"
                        variant="danger-quiet"
                        icon={Trash2}
                        label={`Usuń: ${product.name}`}
                        onClick={() =>
                          requestConfirm(
                            `Usunąć produkt „${product.name}” (${company}) dla wszystkich biur? Polisy klientów stracą powiązanie z jego OWU, a dodany ponownie zacznie bez treści i parametrów.`,
                            () => remove(product.id),
                            'danger',
                          )
                        }
                      />
                    </li>
                  ))}
                </ul>
              </Card>
            )
          })}
        </div>
      </PageSection>
    </div>
  )
}
