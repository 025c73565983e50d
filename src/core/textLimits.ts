// How long texts may be, the same in forms and on the server. What people write at length has no limit of its own.

/** Names, addresses, numbers and amounts: whatever is typed on one line. */
export const longestLine = 2000
export const longestChatMessage = 20_000
