/** For a form: Enter leads on to the next field that is still empty; where there is none it sends the form. */
export function toNextField(event: KeyboardEvent) {
  const form = event.currentTarget as HTMLFormElement
  const fields = [...form.querySelectorAll('input')]
  const place = fields.indexOf(event.target as HTMLInputElement)
  if (place < 0) return
  event.preventDefault()
  const next = fields.slice(place + 1).find(({ value }) => !value)
  if (next) next.focus()
  else form.requestSubmit()
}
