/** The version of the embedded scheme editor. It is a part of its files' address. */
export const drawioVersion = '14.6.12'
export const drawioFolder = `/drawio/${drawioVersion}/`
