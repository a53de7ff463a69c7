/** Makes small copies of large pictures, away from the thread that draws the pages. */
addEventListener('message', async ({ data, ports: [asker] }: MessageEvent<{ url: string; side: number }>) => {
  const { url, side } = data
  try {
    const answer = await fetch(url)
    if (!answer.ok) throw new Error(`${answer.status}`)
    const picture = await createImageBitmap(await answer.blob())
    const scale = Math.min(1, side / Math.max(picture.width, picture.height))
    const canvas = new OffscreenCanvas(Math.ceil(picture.width * scale), Math.ceil(picture.height * scale))
    const pen = canvas.getContext('2d')!
    pen.imageSmoothingQuality = 'medium'
    pen.drawImage(picture, 0, 0, canvas.width, canvas.height)
    picture.close()
    asker!.postMessage(await canvas.convertToBlob({ type: 'image/webp', quality: 0.85 }))
  } catch {
    asker!.postMessage(undefined)
  }
})
