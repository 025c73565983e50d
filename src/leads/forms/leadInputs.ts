// How each text of a lead is dictated and how long it may be: the same when adding and when editing.
const shapes = {
  name: { tryb: 'imie', max: 120 },
  companyName: { tryb: 'imie', max: 160 },
  contactPerson: { tryb: 'imie', max: 120 },
  clientIdentity: { tryb: 'krotkie', max: 120 },
  nip: { tryb: 'nip', max: 13 },
  phone: { tryb: 'telefon', max: 24 },
  email: { tryb: 'email', max: 120 },
  address: { tryb: 'krotkie', max: 200 },
  managerName: { tryb: 'imie', max: 120 },
  managerPhone: { tryb: 'telefon', max: 24 },
  managerEmail: { tryb: 'email', max: 120 },
  needs: { tryb: 'krotkie', max: 200 },
  policyType: { tryb: 'krotkie', max: 100 },
  amount: { tryb: 'liczba', max: 12 },
  message: { tryb: 'tekst', max: 2000 },
} as const

export type LeadText = keyof typeof shapes

/** Gives, for a field's name, the properties of its `PoleTekstowe`. */
export function leadInputs(
  form: Partial<Record<LeadText, string>>,
  change: (values: Partial<Record<LeadText, string>>) => void,
) {
  return (field: LeadText) => ({
    ...shapes[field],
    value: form[field],
    onChange: (text: string) => change({ [field]: text }),
  })
}
