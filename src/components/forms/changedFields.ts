/**
 * What the user has changed in a form since it began. Only that is put over the record as it is when it is saved,
 * `{ ...newest, ...changedFields(began, form) }`: a page that has long stood open takes nothing newer back.
 * The two share no list that the form changes in place.
 * `tried`: what was sent before. It may have arrived though no answer did, and so goes out again, also put back.
 */
export function changedFields<Fields extends object>(began: Fields, form: Fields, tried = new Set<string>()) {
  const changed = Object.entries(form).filter(
    ([name, value]) =>
      tried.has(name) || JSON.stringify(value) !== JSON.stringify(began[name as keyof Fields]),
  )
  for (const [name] of changed) tried.add(name)
  return Object.fromEntries(changed) as Partial<Fields>
}
