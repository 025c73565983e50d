import { shortMoney } from '@/core/amounts/formatAmounts'
import type { WidokPaneluKlienta } from '@/core/records/clientPanel'
import type { Translate } from '@/core/texts/text'
import { formatDateDMY } from '@/core/time/formatDates'
import { Badge } from '@/ui/Badge'
import { Banner } from '@/ui/Banner'
import { Dialog } from '@/ui/Dialog'
import { useText } from '@/ui/useText'

type Policy = WidokPaneluKlienta['polisy'][number]

const urgentKeys: Record<string, string | undefined> = {
  zgloszenie: 'panelKlienta.pilne.zgloszenie',
  koniec: 'panelKlienta.pilne.koniec',
  rata: 'panelKlienta.pilne.rata',
}
const claimKeys: Record<string, string | undefined> = {
  zgloszona: 'panelKlienta.zgl.zgloszona',
  wyplacona: 'panelKlienta.zgl.wyplacona',
  odmowa: 'panelKlienta.zgl.odmowa',
}

const joined = (...parts: (string | false | undefined)[]) => parts.filter(Boolean).join(' · ')
const labelOf = (keys: typeof urgentKeys, value: string, t: Translate) => (keys[value] ? t(keys[value]) : value)

/** From one day to another, where both are known. */
export function periodOf({ od, do: end }: { od?: string; do?: string }): string {
  return od && end ? `${formatDateDMY(od)} do ${formatDateDMY(end)}` : ''
}

/** Exactly what the client gets to see in his portal. */
export function ClientPortalPreview({ widok, onClose }: { widok: WidokPaneluKlienta; onClose: () => void }) {
  const { t: text } = useText()
  const { t } = useText('panelKlienta')
  const nameOf = (key: string) => {
    const policy = widok.polisy.find(({ klucz }) => klucz === key)
    return policy ? [policy.towarzystwo, policy.produkt].filter(Boolean).join(' ') : ''
  }

  return (
    <Dialog size="lg" title={t('takWidzi')} subtitle={t('podgladOpis')} onClose={onClose} forReading>
      {widok.pilne.length > 0 && (
        <Banner tone="warning" title={t('pilneTytul')}>
          <ul>
            {widok.pilne.map(({ typ, polisa, data, kwota }, place) => (
              <li key={place}>
                {labelOf(urgentKeys, typ, text)}:{' '}
                {joined([nameOf(polisa), formatDateDMY(data)].filter(Boolean).join(' '), shortMoney(kwota))}
              </li>
            ))}
          </ul>
        </Banner>
      )}
      {widok.polisy.map((policy) => (
        <PolicyBox
          key={policy.klucz}
          policy={policy}
          claims={widok.zgloszenia.filter(({ polisa }) => polisa === policy.klucz)}
        />
      ))}
      {widok.polisy.length === 0 && <p>{t('brakPolis')}</p>}
      <ul className="text-sm empty:hidden">
        <Claims claims={widok.zgloszenia.filter(({ polisa }) => !polisa)} />
      </ul>
    </Dialog>
  )
}

function PolicyBox({ policy, claims }: { policy: Policy; claims: WidokPaneluKlienta['zgloszenia'] }) {
  const { t } = useText('panelKlienta')
  return (
    <section className="rounded-lg border p-3 text-sm">
      <h3 className="font-semibold">
        {joined(policy.towarzystwo, policy.produkt)}{' '}
        {policy.zrodlo === 'klient' && <Badge tone="info">{t('odKlienta')}</Badge>}
      </h3>
      <p className="text-muted">
        {joined(
          policy.numer,
          periodOf(policy),
          shortMoney(policy.suma),
          shortMoney(policy.skladka),
          policy.osoby.map(({ imie }) => imie).join(', '),
        )}
      </p>
      <ul>
        {policy.umowy.map(({ nazwa, suma, stawka }, place) => (
          <li key={place}>
            • {nazwa}
            {suma !== undefined && `: ${shortMoney(suma)}`}
            {stawka !== undefined && ` (${shortMoney(stawka)} / ${t('dzien')})`}
          </li>
        ))}
        <Claims claims={claims} />
      </ul>
    </section>
  )
}

function Claims({ claims }: { claims: WidokPaneluKlienta['zgloszenia'] }) {
  const { t } = useText()
  return claims.map(({ osoba, rodzaj, data, status, kwota }, place) => (
    <li key={place}>
      •{' '}
      {joined(
        [osoba, rodzaj, formatDateDMY(data)].filter(Boolean).join(' '),
        labelOf(claimKeys, status, t),
        shortMoney(kwota),
      )}
    </li>
  ))
}
