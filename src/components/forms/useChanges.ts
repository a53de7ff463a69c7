import { ref } from 'vue'
import { useUnsaved } from './useUnsaved'

/**
 * What is to be sent of a form: where it differs from what is `known` of the record. It may arrive though no answer does,
 * so these fields aren't known any more: they go out again with the next try, also put back.
 */
export function takeChanges<Fields extends object>(known: Partial<Fields>, form: Fields) {
  const changed: Partial<Fields> = {}
  for (const name in form) {
    if (JSON.stringify(form[name]) === JSON.stringify(known[name])) continue
    changed[name] = form[name]
    delete known[name]
  }
  return changed
}

/**
 * What the user changes in a record, and is asked about before they leave. Only that is put over the record as it is when
 * it is saved, `{ ...newest, ...changes.take() }`: a page that has long stood open takes nothing newer back.
 * `begin` says that the form shows the record as it is. No list in it is changed in place.
 */
export function useChanges<Fields extends object>(
  form: () => Fields,
  question?: Parameters<typeof useUnsaved>[1],
) {
  const known = ref<Partial<Fields>>({ ...form() })
  const areMade = () => JSON.stringify(known.value) !== JSON.stringify(form())
  useUnsaved(areMade, question)
  return {
    areMade,
    begin: () => void (known.value = { ...form() }),
    take: () => takeChanges(known.value, form()),
  }
}
