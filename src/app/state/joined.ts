type NamesIn<Part> = Part extends unknown ? keyof Part : never

type AllOf<Parts> = Parts extends [infer First, ...infer Rest]
  ? Omit<First, NamesIn<Rest[number]>> & AllOf<Rest>
  : unknown

type GivenTwice<Parts> = Parts extends [infer First, ...infer Rest]
  ? (keyof First & NamesIn<Rest[number]>) | GivenTwice<Rest>
  : never

/** The values of all parts in one object. It does not compile when two parts give the same name: one would be lost. */
export function joined<Parts extends object[]>(
  ...parts: Parts & { [Place in keyof Parts]: { [Name in GivenTwice<Parts>]?: 'another part gives this name too' } }
): AllOf<Parts> {
  return Object.assign({}, ...parts)
}
