/**
 * Puts what the phone knows into the field that asks for it, as a phone's keyboard offers to. False when the page
 * on top has no such field.
 */
export function autofill(what: 'tel' | 'one-time-code', text: string): boolean {
  const field = document.querySelector<HTMLInputElement>(`section.page:not([inert]) [autocomplete='${what}']`)
  if (!field) return false
  field.focus()
  field.value = text
  field.dispatchEvent(new Event('input', { bubbles: true }))
  return true
}
