import { useState } from 'react'
import { listaTowarzystw } from '@/core/policies/insurers'
import {
  budzetyApk,
  decyzjeApk,
  etykietyRyzykApk,
  formyRozmowyApk,
  obszaryRyzyk,
  okresyOchronyApk,
  ryzykaObszaru,
  sytuacjeZycioweApk,
} from '@/core/needs/needsCatalogues'
import {
  type AgentApk,
  type DokumentApk,
  kodyZKatalogu,
  limityTekstuApk,
  przelaczRyzyko,
  ryzykaBezPokrycia,
} from '@/core/needs/needsDocument'
import { Banner } from '@/ui/Banner'
import { Button } from '@/ui/Button'
import { Checkbox } from '@/ui/Checkbox'
import { ChipGroup } from '@/ui/ChipGroup'
import { classes } from '@/ui/classes'
import { DateInput } from '@/ui/DateInput'
import { PoleTekstowe } from '@/ui/dictation/PoleTekstowe'
import { Field } from '@/ui/Field'
import { FormGrid } from '@/ui/FormGrid'
import { toggled } from '@/ui/option'
import { Section } from '@/ui/Section'
import { Select } from '@/ui/Select'
import { TextInput } from '@/ui/TextInput'
import { useText } from '@/ui/useText'
import { missingLook, PoleApk, SekcjaApk } from './fields'
import { PrzyszloscObszaru } from './FutureNeed'
import { tekstSlownikaApk } from './needsLabels'

type Change = (change: (form: DokumentApk) => DokumentApk) => void

interface Props {
  form: DokumentApk
  change: Change
}

const opcjaInne = '__inne__'

function choices<Code extends string>(group: Parameters<typeof tekstSlownikaApk>[0], catalogue: Record<Code, string>) {
  return Object.entries<string>(catalogue).map(([value, label]) => ({
    value: value as Code,
    label: tekstSlownikaApk(group, value, label),
  }))
}

export function NeedsForm(props: Props) {
  return (
    <div className="flex flex-col gap-6">
      <Talk {...props} />
      <AgentData {...props} />
      <Situation {...props} />
      <Needs {...props} />
      <Offer {...props} />
    </div>
  )
}

function Talk({ form, change }: Props) {
  const { t } = useText('sek.AnalizaPotrzeb')
  return (
    <SekcjaApk title={t('n1Rozmowa')}>
      <ChipGroup
        label={t('n1Rozmowa')}
        className={classes(!form.forma && missingLook)}
        options={choices('forma', formyRozmowyApk)}
        value={form.forma}
        onChange={(forma) => change((old) => ({ ...old, forma }))}
      />
      <FormGrid>
        <Field label={t('dataRozmowy')} required className={classes(!form.dataRozmowy && missingLook)}>
          <DateInput
            past
            value={form.dataRozmowy}
            onChange={(dataRozmowy) => change((old) => ({ ...old, dataRozmowy }))}
          />
        </Field>
        <PoleApk
          required
          etykieta={t('klient')}
          value={form.klient.imieNazwisko}
          onChange={(imieNazwisko) => change((old) => ({ ...old, klient: { imieNazwisko } }))}
        />
      </FormGrid>
    </SekcjaApk>
  )
}

/** Folds into one line once it is whole, but not while it is being typed. */
function AgentData({ form, change }: Props) {
  const { t } = useText('sek.AnalizaPotrzeb')
  const { agent } = form
  const [isOpen, setIsOpen] = useState(() => Object.values(agent).some((value) => !value))
  const set = (changes: Partial<AgentApk>) => change((old) => ({ ...old, agent: { ...old.agent, ...changes } }))

  if (!isOpen) {
    return (
      <p className="flex flex-wrap items-center gap-x-3 text-sm text-muted">
        {agent.imieNazwisko} · KNF {agent.numerRpu} · {agent.towarzystwa}
        <Button size="sm" variant="ghost" onClick={() => setIsOpen(true)}>
          {t('zmien')}
        </Button>
      </p>
    )
  }
  return (
    <SekcjaApk title={t('twojeDaneWDokumencie')}>
      <p className="caption">{t('wpisujeszRazSystemZapamietaJeNa')}</p>
      <FormGrid>
        <PoleApk
          required
          etykieta={t('imieINazwisko')}
          value={agent.imieNazwisko}
          onChange={(imieNazwisko) => set({ imieNazwisko })}
        />
        <PoleApk
          required
          etykieta={t('numerWRejestrzeAgentowKnf')}
          podpowiedz={t('npNumerRpu')}
          maxLength={limityTekstuApk.numerRejestru}
          value={agent.numerRpu}
          onChange={(numerRpu) => set({ numerRpu })}
        />
      </FormGrid>
      <ChipGroup
        label={t('twojeDaneWDokumencie')}
        className={classes(!agent.status && missingLook)}
        options={[
          { value: 'wylaczny', label: t('jednoTowarzystwo') },
          { value: 'multiagencja', label: t('kilkaTowarzystw') },
        ]}
        value={agent.status}
        onChange={(status) => set({ status })}
      />
      <PoleApk
        required
        etykieta={t('wImieniuJakichTowarzystwDzialasz')}
        podpowiedz={t('npTowarzystwa')}
        maxLength={limityTekstuApk.sredni}
        value={agent.towarzystwa}
        onChange={(towarzystwa) => set({ towarzystwa })}
      />
    </SekcjaApk>
  )
}

function Situation({ form, change }: Props) {
  const { t } = useText('sek.AnalizaPotrzeb')
  const { sytuacja } = form
  const set = (changes: Partial<DokumentApk['sytuacja']>) =>
    change((old) => ({ ...old, sytuacja: { ...old.sytuacja, ...changes } }))
  return (
    <SekcjaApk title={t('n2SytuacjaKlienta')}>
      <ChipGroup<string>
        label={t('n2SytuacjaKlienta')}
        options={choices('sytuacja', sytuacjeZycioweApk)}
        value={sytuacja.znaczniki}
        onChange={(tag) => set({ znaczniki: kodyZKatalogu(toggled(sytuacja.znaczniki, tag), sytuacjeZycioweApk) })}
      />
      <PoleApk
        wiersze={2}
        etykieta={t('cosJeszczeOpcjonalnie')}
        value={sytuacja.opis}
        onChange={(opis) => set({ opis })}
      />
    </SekcjaApk>
  )
}

function Needs({ form, change }: Props) {
  const { t } = useText('sek.AnalizaPotrzeb')
  const set = (changes: Partial<DokumentApk>) => change((old) => ({ ...old, ...changes }))
  const { ryzyka, sumy, przyszlosc, odmowa } = form

  return (
    <SekcjaApk title={t('n3PrzedCzymKlientChceSie')}>
      {ryzyka.length === 0 && !form.innePotrzeby && (
        <Banner tone="warning">{t('zaznaczCoNajmniejJednaPotrzebe')}</Banner>
      )}
      <div className="grid gap-3 sm:grid-cols-2">
        {obszaryRyzyk.map((area) => {
          const risks = ryzykaObszaru(area)
          const isChosen = risks.some(([key]) => ryzyka.includes(key))
          return (
            <div
              key={area.id}
              className={classes(
                'flex flex-col gap-2 rounded-lg border p-3',
                isChosen && 'border-accent bg-accent-soft',
              )}
            >
              <h4 className="font-semibold">{tekstSlownikaApk('obszar', area.id, area.nazwa)}</h4>
              {risks.map(([key, label]) => (
                <Checkbox
                  key={key}
                  label={tekstSlownikaApk('ryzyko', key, label)}
                  checked={ryzyka.includes(key)}
                  onChange={() => change((old) => przelaczRyzyko(old, key))}
                />
              ))}
              {isChosen && (
                <PoleTekstowe
                  tryb="liczba"
                  maxLength={limityTekstuApk.krotki}
                  podpowiedz={t('oczekiwanaSumaOpcjonalnie')}
                  value={sumy[area.id] ?? ''}
                  onChange={(sum) => change((old) => ({ ...old, sumy: { ...old.sumy, [area.id]: sum } }))}
                />
              )}
              <PrzyszloscObszaru
                area={area.id}
                need={przyszlosc[area.id]}
                onChange={(need) =>
                  change(({ przyszlosc: { [area.id]: _former, ...others }, ...old }) => ({
                    ...old,
                    przyszlosc: need ? { ...others, [area.id]: need } : others,
                  }))
                }
              />
            </div>
          )
        })}
      </div>
      <p className="caption">{t('juzMaIPozniejPrzyObszarze')}</p>
      <PoleApk
        wiersze={2}
        etykieta={t('innaPotrzebaOpcjonalnie')}
        value={form.innePotrzeby}
        onChange={(innePotrzeby) => set({ innePotrzeby })}
      />
      <Field label={t('naJakDlugo')}>
        <ChipGroup
          options={choices('okres', okresyOchronyApk)}
          value={form.okres}
          onChange={(okres) => set({ okres: okres === form.okres ? '' : okres })}
        />
      </Field>
      <Field label={t('budzet')}>
        <ChipGroup
          options={choices('budzet', budzetyApk)}
          value={form.budzet}
          onChange={(budzet) => set({ budzet: budzet === form.budzet ? '' : budzet })}
        />
      </Field>
      <PoleApk
        wiersze={2}
        etykieta={t('czegoKlientNieChceOpcjonalnie')}
        value={form.czegoNieChce}
        onChange={(czegoNieChce) => set({ czegoNieChce })}
      />
      <Checkbox
        label={t('klientNieChcialPodacCzesciInformacji')}
        checked={odmowa.tak}
        onChange={(tak) => set({ odmowa: { ...odmowa, tak } })}
      />
      {odmowa.tak && (
        <PoleApk
          etykieta={t('czegoNiePodalOpcjonalnie')}
          podpowiedz={t('npDochodow')}
          maxLength={limityTekstuApk.sredni}
          value={odmowa.czego}
          onChange={(czego) => set({ odmowa: { ...odmowa, czego } })}
        />
      )}
    </SekcjaApk>
  )
}

const withoutClient = (decision: string) => decision.replace(/^Klient /, '').replace('.', '')

function Offer({ form, change }: Props) {
  const { t } = useText('sek.AnalizaPotrzeb')
  const set = (changes: Partial<DokumentApk>) => change((old) => ({ ...old, ...changes }))
  const { ryzyka, rekomendacja } = form
  const setOffer = (changes: Partial<DokumentApk['rekomendacja']>) =>
    change((old) => ({ ...old, rekomendacja: { ...old.rekomendacja, ...changes } }))
  const uncovered = ryzykaBezPokrycia(form)

  return (
    <SekcjaApk title={t('n4PropozycjaIDecyzja')}>
      <ChipGroup
        label={t('n4PropozycjaIDecyzja')}
        className={classes(!form.decyzja && missingLook)}
        options={Object.entries(decyzjeApk).map(([code, label]) => ({
          value: code as keyof typeof decyzjeApk,
          label: tekstSlownikaApk('decyzjaKrotko', code, withoutClient(label)),
        }))}
        value={form.decyzja}
        onChange={(decyzja) => set({ decyzja })}
      />
      <FormGrid>
        <Insurer form={form} onChange={(towarzystwo) => setOffer({ towarzystwo })} />
        <PoleApk
          etykieta={t('produktOpcjonalnie')}
          podpowiedz={t('npOchronaPlus')}
          value={rekomendacja.produkt}
          onChange={(produkt) => setOffer({ produkt })}
        />
      </FormGrid>
      {ryzyka.length > 0 && (
        <div className="flex flex-col gap-2 rounded-lg bg-fill p-3">
          <h4 className="font-semibold">{t('umowaObejmujePotrzebyKlienta')}</h4>
          <p className="caption">{t('odznaczToCzegoProponowanaUmowaNie')}</p>
          {ryzyka.map((key) => {
            const isCovered = !uncovered.includes(key)
            const label = tekstSlownikaApk('ryzyko', key, etykietyRyzykApk[key])
            return (
              <Checkbox
                key={key}
                checked={isCovered}
                label={
                  isCovered ? (
                    label
                  ) : (
                    <span className="text-danger-text">
                      <s>{label}</s> {t('nieObejmuje')}
                    </span>
                  )
                }
                onChange={() =>
                  setOffer({ obejmuje: kodyZKatalogu(toggled(rekomendacja.obejmuje, key), etykietyRyzykApk) })
                }
              />
            )
          })}
          <p className="text-sm">
            {uncovered.length > 0
              ? t('umowaObejmujeZPotrzebKlienta', { p0: ryzyka.length - uncovered.length, length: ryzyka.length })
              : t('umowaObejmujeWszystkiePotrzebyKlienta')}
          </p>
        </div>
      )}
      <FormGrid>
        <PoleApk etykieta={t('sumaOpcjonalnie')} value={rekomendacja.suma} onChange={(suma) => setOffer({ suma })} />
        <PoleApk
          etykieta={t('skladkaOpcjonalnie')}
          podpowiedz={t('npSkladka')}
          value={rekomendacja.skladka}
          onChange={(skladka) => setOffer({ skladka })}
        />
      </FormGrid>
      <Checkbox
        label={t('umowaMaElementInwestycyjnyNpUfk')}
        checked={form.inwestycyjny}
        onChange={(inwestycyjny) => set({ inwestycyjny })}
      />
      {form.inwestycyjny && <Banner tone="warning">{t('umowaZElementemInwestycyjnymWymagaOsobne')}</Banner>}
      <Section title={t('wiecejOpcjonalnieWylaczeniaUzasadnienieI')}>
        <div className="flex flex-col gap-3">
          <PoleApk
            wiersze={2}
            etykieta={t('glowneWylaczeniaOKtorychKlientWie')}
            value={rekomendacja.wylaczenia}
            onChange={(wylaczenia) => setOffer({ wylaczenia })}
          />
          <PoleApk
            wiersze={2}
            etykieta={t('dodatkoweUzasadnienie')}
            podpowiedz={t('systemSamPisze')}
            value={form.uzasadnienie}
            onChange={(uzasadnienie) => set({ uzasadnienie })}
          />
          <PoleApk
            wiersze={2}
            etykieta={t('rozwazoneInneRozwiazania')}
            value={form.alternatywy}
            onChange={(alternatywy) => set({ alternatywy })}
          />
          <PoleApk
            wiersze={2}
            etykieta={t('uwagiKlienta')}
            value={form.uwagiKlienta}
            onChange={(uwagiKlienta) => set({ uwagiKlienta })}
          />
        </div>
      </Section>
    </SekcjaApk>
  )
}

function Insurer({ form, onChange }: { form: DokumentApk; onChange: (name: string) => void }) {
  const { t } = useText('sek.AnalizaPotrzeb')
  const { towarzystwo } = form.rekomendacja
  const names = listaTowarzystw(form.agent.towarzystwa)
  const isOwn = towarzystwo !== '' && !names.includes(towarzystwo)
  const isRequired = form.decyzja !== 'odlozyl'
  return (
    <div className={classes('flex flex-col gap-2', isRequired && !towarzystwo.trim() && missingLook)}>
      <Field label={t('towarzystwo')} required={isRequired}>
        <Select
          placeholder={t('wybierz')}
          options={[
            { value: '', label: t('wybierz') },
            ...names.map((name) => ({ value: name, label: name })),
            { value: opcjaInne, label: t('inneWpisze') },
          ]}
          value={isOwn ? opcjaInne : towarzystwo}
          // A blank keeps the free field open while it is empty.
          onChange={(name) => onChange(name === opcjaInne ? ' ' : name)}
        />
      </Field>
      {isOwn && (
        <TextInput
          // Not when the form opens with a name in it: it would scroll down to here.
          autoFocus={!towarzystwo.trim()}
          aria-label={t('nazwaTowarzystwa')}
          placeholder={t('nazwaTowarzystwa')}
          maxLength={limityTekstuApk.krotki}
          value={towarzystwo.trimStart()}
          onChange={(name) => onChange(name || ' ')}
        />
      )}
    </div>
  )
}
