export const mostCandidateFiles = 8

/** For an application through the public page: the CV, and what comes with it. */
export const applicationLimits = { files: 3, plikMaxMB: 4, razemMaxMB: 6 }

export const longestNote = 1000

/** How long the fields of an offer may be. */
export const offerFieldLimits = {
  stanowisko: 120,
  miasto: 80,
  forma: 80,
  wynagrodzenie: 80,
  tytul: 160,
  opis: 3000,
  nazwaBiura: 120,
  kontaktRodo: 300,
}
