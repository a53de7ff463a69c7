/** The value that the given part of all values lies below. */
export const nth = (values: number[], part: number) =>
  Math.round(values.toSorted((a, b) => a - b)[Math.floor(values.length * part)]!)

export const median = (values: number[]) => nth(values, 0.5)
