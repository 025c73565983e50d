/*
 * Shows where a candidate stands with his agent account and lets the office create it or send the
 * invitation again. What is drawn depends first on an existing account, then on the structure's
 * policy, then on a pending or refused request. Creating an account takes two calls to the same
 * action: a check that changes the question asked, and, after the user agrees, the real request.
 * Faults go up to the parent through onFault, while results appear as a toast.
 */
import type { Stored } from '@/core/database/documents'
import { getImposedAgentAdding, getStructureName } from '@/core/people/structurePolicy'
import type { Organization } from '@/core/records/organization'
import type { Kandydat, KontoAgenta } from '@/core/records/recruitment'
import { hasMail } from '@/core/settings'
import { translate } from '@/core/texts/text'
import { dataGodzinaPl, dataPl } from '@/core/time/formatDates'
import { setAiToast } from '@/ui/aiToast'
import { Button } from '@/ui/Button'
import { useBusy } from '@/ui/useBusy'
import { useText } from '@/ui/useText'
import { askRecruitment } from '../recruitmentCalls'

/**
 * Both calls answer in this shape: the check is read for adres and inny, the real request for
 * oczekuje, zaproszenie and adres.
 */
interface Outcome {
  oczekuje: boolean
  zaproszenie: string
  /** Where the invitation goes. */
  adres: string
  /** Whose account has this address already, under another name. */
  inny: { uid: string; nazwa: string }
}

interface Props {
  candidate: Stored<Kandydat>
  office: Organization | null
  onOpenAgent?: (uid: string) => void
  /**
   * An empty string clears the sentence shown before.
   */
  onFault: (sentence: string) => void
}

/** The new agent's account. Where a structure has taken this to itself, its director decides. */
export function AgentAccountStep({ candidate, office, onOpenAgent, onFault }: Props) {
  const { t } = useText('sek.PanelRekrutacja')
  const { t: agents } = useText('agenciStruktury')
  const [busy, run] = useBusy()
  const { id: kandydatId, imie, nazwisko, email, kontoAgenta, wniosekAgenta, odmowaKonta } = candidate
  const policy = getImposedAgentAdding(office)
  const isApproved = policy === 'zatwierdza'

  // Serves both the first creation and the repeated invitation; the wording of the question is
  // what differs here.
  async function zalozKontoAgenta() {
    const ask = (more: object) =>
      askRecruitment<Outcome>({ akcja: 'konto', kandydatId, ...more }, t('nieUdaloSieZalozycKonta'))
    onFault('')
    // The check must come first, because the question has to name the address and any other person
    // who holds it before the user agrees.
    const { fault: unknown, answer: ahead } = await ask({ sprawdz: true })
    if (unknown !== null) return onFault(unknown)
    const { inny } = ahead
    // The address returned by the check wins over the one on the card, so the user confirms the
    // one the invitation will go to.
    const person = { i: imie, n: nazwisko, e: ahead.adres ?? email }
    // The order of the cases matters: an existing account means a repeated invitation, then comes
    // an address held by somebody else, then the need for approval, and last the plain creation.
    const question = kontoAgenta
      ? t('wyslacPonownieZaproszenie', person)
      : inny
        ? t('adresMaKtosInny', { ...person, k: inny.nazwa })
        : isApproved
          ? `${t('zatwierdza', person)}\n\n${t('kontoPoZatwierdzeniu')}`
          : `${t('zalozycKonto', person)}\n\n${hasMail ? t('osobaDostanieEMailZLinkiem') : translate('emailStudio.noMailServer')}`
    // Declining ends here, with only the check having been sent.
    if (!confirm(question)) return
    // Passes on the account the check found under this address, the one named in the question;
    // undefined when there was none.
    const { fault, answer } = await ask({ polacz: inny?.uid })
    if (fault !== null) return onFault(fault)
    const { oczekuje, zaproszenie, adres, kod } = answer
    // The request now waits for the director, so the invitation's outcome is not looked at.
    if (oczekuje)
      return setAiToast({
        type: 'success',
        message: t('zgloszonoDoDyrektora'),
      })
    // Only these two outcomes count as success. Any other value, or none, finds no sentence here
    // and ends as a warning.
    const outcomes: Record<string, string> = {
      wyslane: t('kontoGotoweZaproszenieWyslaneEMailem', { a: adres ?? email }),
      niepotrzebne: t('taOsobaJuzMaKontoW'),
    }
    const sentence = outcomes[zaproszenie ?? '']
    const unsent = hasMail ? t('kontoGotoweAleEMailZ', { a: kod || t('slowoBlad') }) : agents('bezPoczty')
    // An uncertain invitation gets its own words, since saying that it failed could lead to a
    // second one being sent.
    const failed = zaproszenie === 'niepewne' ? agents('zaproszenieNiepewne') : unsent
    setAiToast(sentence ? { type: 'success', message: sentence } : { type: 'warning', message: failed })
  }

  // Comes before the policy checks, so an existing account stays visible whatever the structure
  // has imposed. An account that existed beforehand gets no button for a repeated invitation.
  if (kontoAgenta) {
    return (
      <>
        <AccountFacts account={kontoAgenta} />
        <div className="flex flex-wrap gap-2">
          {!kontoAgenta.istnialo && (
            <Button size="sm" busy={busy} onClick={() => void run(zalozKontoAgenta)}>
              {t('wyslijZaproszeniePonownie')}
            </Button>
          )}
          {onOpenAgent && (
            <Button size="sm" onClick={() => onOpenAgent(kontoAgenta.uid)}>
              {t('kartaAgenta')}
            </Button>
          )}
        </div>
      </>
    )
  }
  // Here the office can do nothing itself, so there is a sentence and no button.
  if (policy === 'dyrektor')
    return <p className="text-sm text-soft">{t('dyrektor', { a: getStructureName(office) })}</p>
  // A pending request hides the button, which keeps the office from filing the same one twice.
  if (isApproved && wniosekAgenta) {
    return <p className="text-sm text-warning-text">{t('wniosekAgenta', { a: dataGodzinaPl(wniosekAgenta.kiedy) })}</p>
  }
  // After a refusal the reason is shown but the button stays, so the office can ask again. Without
  // an address the button is disabled and a caption says what to add.
  return (
    <>
      {odmowaKonta && (
        <p className="text-sm text-warning-text">
          {t('odmowaKonta', { a: dataGodzinaPl(odmowaKonta.kiedy) })}
          {odmowaKonta.powod && ` ${agents('powod', { p: odmowaKonta.powod })}`}
        </p>
      )}
      <p className="text-sm text-soft">
        {isApproved && `${t('wTwojejStrukturzeNoweKontaZatwierdza')} `}
        {hasMail ? t('bezHaslaStartowegoOsobaDostanieE') : translate('emailStudio.noMailServer')}
      </p>
      <Button className="w-fit" disabled={!email} busy={busy} onClick={() => void run(zalozKontoAgenta)}>
        {t(isApproved ? 'wyslijDoZatwierdzenia' : 'zalozKontoWKelvoIWyslij')}
      </Button>
      {!email && <p className="caption">{t('dopiszKandydatowiEMailZebyZalozyc')}</p>}
    </>
  )
}

/**
 * Shows the invitation's state only when it is one of three known ones; any other leaves just the
 * account line. Where no mail is set up, a failure is explained by that and not by the stored
 * code.
 */
function AccountFacts({ account }: { account: KontoAgenta }) {
  const { t } = useText('sek.PanelRekrutacja')
  const { t: agents } = useText('agenciStruktury')
  const { email, kiedy, kto, istnialo, zaproszenie } = account
  return (
    <>
      <p className="text-sm">
        {t('kontoAgenta', { a: dataPl(kiedy), b: kto ? t('zalozonePrzez', { a: kto }) : '' })}
        <b className="font-semibold wrap-anywhere">{email}</b>
        {istnialo && t('kontoJuzBylo')}
      </p>
      {zaproszenie?.stan === 'wyslane' && (
        <p className="text-sm text-success-text">{t('zaproszenieWyslane2', { a: dataGodzinaPl(zaproszenie.kiedy) })}</p>
      )}
      {zaproszenie?.stan === 'niepewne' && (
        <p className="text-sm text-warning-text">{translate('server.mailMayHaveLeft')}</p>
      )}
      {zaproszenie?.stan === 'blad' && (
        <p className="text-sm text-warning-text">
          {hasMail ? t('zaproszenieNieWyszlo', { a: zaproszenie.kod || t('slowoBlad') }) : agents('bezPoczty')}
        </p>
      )}
    </>
  )
}
