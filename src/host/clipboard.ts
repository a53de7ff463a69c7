/** Browsers may keep their clipboard from a page; the phone then has one of its own. */
let kept = ''

export async function copyText(text: string): Promise<void> {
  kept = text
  if (navigator.clipboard) await navigator.clipboard.writeText(text)
  else copyBySelection(text)
}

export async function readClipboard(): Promise<string> {
  try {
    return await navigator.clipboard.readText()
  } catch {
    return kept
  }
}

/** Browsers take pictures as PNG only, and only on a safe address. */
export async function copyImage(url: string): Promise<void> {
  const picture = await createImageBitmap(await (await fetch(url)).blob())
  const canvas = new OffscreenCanvas(picture.width, picture.height)
  canvas.getContext('2d')!.drawImage(picture, 0, 0)
  await navigator.clipboard.write([new ClipboardItem({ 'image/png': canvas.convertToBlob() })])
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
