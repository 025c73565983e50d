import { searched, searchTest } from '@/ui/nameSearch'
import type { KsiazkaAdresowa, OsobaKsiazki } from '@/core/records/messages'
import { useText } from '@/ui/useText'
import { ChatAvatar } from './ChatAvatar'

interface Props {
  book: KsiazkaAdresowa
  search: string
  isContactOnline: (email: string) => boolean
  onOpen: (email: string) => void
}

/** The people of all offices of the structure, office by office. */
const officeOf = ({ biuro, orgId }: OsobaKsiazki) => biuro || orgId

export function AddressBook({ book, search, isContactOnline, onOpen }: Props) {
  const { t } = useText('czatOrganizacji')
  const { t: chatText } = useText('sek.Messenger')
  const isFound = searchTest(search)
  const found = book.osoby.filter(({ imie, biuro, rola, email }) => isFound(searched([imie, biuro, rola, email])))
  const offices = [...new Set(found.map(officeOf))]
  const roleOf = ({ dyrektor, rola }: OsobaKsiazki) => (dyrektor ? t('dyrektor') : rola || chatText('doradca'))

  return (
    <div className="space-y-3 py-2">
      <p className="caption px-4">{t('opisZakladki', { nazwa: book.strukturaNazwa })}</p>
      {found.length === 0 && <p className="px-4 text-muted">{t('brakOsob')}</p>}
      {offices.map((office) => {
        const people = found.filter((person) => officeOf(person) === office)
        return (
          <section key={office}>
            <h3 className="px-4 py-1 text-sm font-semibold text-muted">
              {office}
              {people[0].mojeBiuro && ` · ${t('twoje')}`} ({people.length})
            </h3>
            <ul>
              {people.map((person) => (
                <li key={person.email}>
                  <button
                    type="button"
                    onClick={() => onOpen(person.email)}
                    className="flex w-full cursor-pointer items-center gap-3 px-4 py-2 text-left hover:bg-fill"
                  >
                    <ChatAvatar name={person.imie} isOnline={isContactOnline(person.email)} />
                    <span className="min-w-0">
                      <span className="block truncate font-medium">{person.imie || person.email}</span>
                      <span className="caption block">{roleOf(person)}</span>
                    </span>
                  </button>
                </li>
              ))}
            </ul>
          </section>
        )
      })}
    </div>
  )
}
