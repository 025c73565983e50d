/** The texts of what shows before sign-in. They travel with the first script; the rest follows while the person types. */
export default import.meta.glob<Record<string, string>>(
  ['./{auth,common,errors,kit,lock,toast,twoFactor}.json', './sek/{App,LoginScreen,biometricAuth}.json'],
  { eager: true, import: 'default' },
)
