// How much a record may hold, the same in forms and on the server.

/** Names, addresses, numbers and amounts: whatever is typed on one line. */
export const longestLine = 2000
/** What people write at length, unless it stands among the exceptions. */
export const longestText = 100_000
export const longestChatMessage = 20_000

/** They land in the calendars of everybody invited. */
export const appointmentLimits = {
  text: 20_000,
  /** With the lines that a call or a move adds to what was typed. */
  storedText: 22_000,
  entry: 100_000,
}

export const longerTexts = {
  board: 900_000,
  scheme: 900_000,
  /** A day of talks. */
  transcript: 1_000_000,
  /** An act's last article brings its annexes along. */
  legalArticle: 900_000,
  /** Names each of the clients that were deleted at once. */
  auditDetails: 900_000,
}

export const longestList = 1000
/** Whatever walks through these must not compare each entry with each. */
export const longerLists = {
  clientHistory: 20_000,
  clientMeetings: 20_000,
  /** Of a company whose people or cars are all insured here. */
  clientPolicies: 20_000,
  clientDocuments: 20_000,
  policyMembers: 20_000,
  boardTasks: 20_000,
  boardNotes: 20_000,
  termsCatalogue: 20_000,
  /** Offices or accounts for which something new is switched on. */
  rollout: 20_000,
}
