/**
 * What the user has changed in a form since it began. Only that is put over the record as it is when it is saved,
 * `{ ...newest, ...changedFields(began, form) }`: a page that has long stood open takes nothing newer back.
 * The two share no list that the form changes in place.
 */
export const changedFields = <Fields extends object>(began: Fields, form: Fields) =>
  Object.fromEntries(
    Object.entries(form).filter(
      ([name, value]) => JSON.stringify(value) !== JSON.stringify(began[name as keyof Fields]),
    ),
  ) as Partial<Fields>
