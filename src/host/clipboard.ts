/** Browsers keep their clipboard from pages on a plain address; the phone then has one of its own. */
let kept = ''

export async function copyText(text: string): Promise<void> {
  kept = text
  if (navigator.clipboard) await navigator.clipboard.writeText(text)
  else copyBySelection(text)
}

export async function readClipboard(): Promise<string> {
  return navigator.clipboard ? navigator.clipboard.readText() : kept
}

function copyBySelection(text: string) {
  const field = document.createElement('textarea')
  field.value = text
  field.style.cssText = 'position:fixed;opacity:0'
  document.body.append(field)
  field.select()
  document.execCommand('copy')
  field.remove()
}
