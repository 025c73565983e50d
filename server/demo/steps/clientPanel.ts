/*
 * Switches the client portal on for the office and gives some of the first adviser's clients
 * access, requests and one policy. Everything is tied to clients by their place in one filtered
 * list, so accesses, requests and the policy meet on the same people. Clients without a Polish
 * mobile number, or deleted, are not in that list.
 */
import {
  panelAccessCollection,
  panelPoliciesCollection,
  panelRequestsCollection,
  systemConfigPath,
} from '@/core/database/paths'
import { isPolishMobile, normalizujTelefonPl } from '@/core/contact/phoneNumbers'
import type { StatusPanelu, TrescProsby } from '@/core/records/clientPanel'
import { addDaysIso } from '@/core/time/days'
import type { StoredAccess, StoredPolicy } from '../../clientPanel/panelRecords'
import { type DemoStep, storeAll } from '../demoStep'

/**
 * Read by place: the first four clients are active, the next two invited, the seventh paused. The
 * requests below all belong to places 0 to 3, the active ones.
 */
const accesses: StatusPanelu[] = ['aktywny', 'aktywny', 'aktywny', 'aktywny', 'zaproszony', 'zaproszony', 'wstrzymany']

/**
 * The time is left out because it is worked out from daysAgo when the request is stored.
 */
type Request = Omit<TrescProsby, 'kiedy'>

/** By the client's place; the first has asked twice. */
const requests: [client: number, daysAgo: number, Request][] = [
  [
    0,
    0,
    {
      typ: 'szkoda',
      temat: { nazwa: 'Auto' },
      pola: { 'Data zdarzenia': 'wczoraj' },
      pora: 'popoludnie',
      polisa: { towarzystwo: 'Warta' },
      status: 'nowa',
    },
  ],
  [0, 9, { typ: 'pytanie', nazwa: 'Czy polisa działa za granicą?', status: 'zalatwiona' }],
  [1, 1, { typ: 'potrzeba', nazwa: 'Ubezpieczenie na wyjazd', pola: { Kraj: 'Włochy', Osoby: '4' }, status: 'nowa' }],
  [2, 2, { typ: 'spotkanie', pora: 'rano', tekst: 'Najlepiej w biurze', status: 'zobaczona' }],
  [3, 4, { typ: 'zdarzenie', temat: { nazwa: 'Narodziny dziecka' }, status: 'w_przygotowaniu' }],
]

/** The portal is open to the office; some clients use it, and wait for an answer. */
export default {
  order: 110,
  async fill({ documents, orgId, people, clients, clock }) {
    const { agent } = people
    const ofAgent = { orgId, agentUid: agent.uid }
    const own = clients.filter(
      ({ agent: owner, lead }) => owner === agent && isPolishMobile(lead.phone) && !lead.deleted,
    )
    // A negative number looks ahead: daysAgo(-7, 12) is noon a week from today, which keeps the
    // invitations valid.
    const daysAgo = (days: number, hour: number) => clock.moment(addDaysIso(clock.today, -days), hour * 60)

    // The claims step writes its own setting into this same record; merge keeps such fields in
    // place.
    await documents.set(systemConfigPath(), { panelKlienta: { biura: [orgId] } }, { merge: true })
    // Cutting the list to own.length guarantees that own[place] exists below. An active client was
    // last seen at 8:00 as many days ago as his place, always after the 7:00 of his latest
    // request.
    await storeAll(
      documents,
      accesses.slice(0, own.length).map((status, place) => {
        const { id, lead } = own[place]
        const access: StoredAccess = {
          ...ofAgent,
          leadId: id,
          status,
          telefon: normalizujTelefonPl(lead.phone) ?? '',
          zaproszen: 1,
          tokenHash: '',
          zaproszenieWygasa: daysAgo(-7, 12),
          ...(status === 'aktywny' && { ostatnioAt: daysAgo(place, 8) }),
        }
        return [[panelAccessCollection, id], access]
      }),
    )
    // A request whose client does not exist is dropped. Ids count places in the list, so the
    // others keep their numbers.
    await storeAll(
      documents,
      requests.flatMap(([client, days, request], place) =>
        own[client]
          ? [
              [
                [panelRequestsCollection, `prosba-${place + 1}`],
                { ...request, ...ofAgent, leadId: own[client].id, kiedy: daysAgo(days, 7) },
              ] as const,
            ]
          : [],
      ),
    )
    // With no fitting client there is nobody to hold the policy.
    if (!own[0]) return
    const policy: StoredPolicy = {
      ...ofAgent,
      leadId: own[0].id,
      towarzystwo: 'Generali',
      produkt: 'Mieszkanie',
      numer: 'M/2231/18',
      rodzaj: 'property',
      od: addDaysIso(clock.today, -120),
      do: addDaysIso(clock.today, 244),
      skladka: 420,
      suma: 450_000,
      osoby: [own[0].lead.name ?? ''],
    }
    await documents.set([panelPoliciesCollection, 'polisa-1'], policy)
  },
} satisfies DemoStep
