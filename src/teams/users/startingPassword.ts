/** What the form ticks off while the password is typed. The last is narrower than the rule, which alone decides. */
export const passwordHints = [
  { labelKey: 'userMgmt.pw8chars', pattern: /.{8}/ },
  { labelKey: 'userMgmt.pwUppercase', pattern: /[A-Z]/ },
  { labelKey: 'userMgmt.pwDigit', pattern: /\d/ },
  { labelKey: 'userMgmt.pwSpecial', pattern: /[!@#$%^&*(),.?":{}|<>]/ },
]

const required = [/.{8}/, /[A-Z]/, /\d/, /[^A-Za-z0-9]/]

export function startingPasswordFault(password: string, repeated: string): 'mismatch' | 'weak' | null {
  if (password !== repeated) return 'mismatch'
  return required.every((pattern) => pattern.test(password)) ? null : 'weak'
}
