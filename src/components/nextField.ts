/** For a form: Enter leads on to the next field that is still empty, and sends only when there is none. */
export function toNextField(event: KeyboardEvent) {
  const fields = [...(event.currentTarget as HTMLFormElement).querySelectorAll('input')]
  const place = fields.indexOf(event.target as HTMLInputElement)
  const next = fields.find((field, i) => place >= 0 && i > place && !field.value)
  if (!next) return
  event.preventDefault()
  next.focus()
}
