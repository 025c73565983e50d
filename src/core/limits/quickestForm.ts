/** Programs fill in a form faster. The page itself sends no sooner, so that it never costs a person his contact. */
export const quickestFormMs = 3000
