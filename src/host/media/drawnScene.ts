/**
 * What a phone without a camera sees: hills under a wandering sun, marked as drawn; `mark`: how far down, for views that
 * show only the middle.
 */
export function drawnScene(mark = 1150): MediaStream {
  const canvas = Object.assign(document.createElement('canvas'), { width: 720, height: 1280 })
  const pen = canvas.getContext('2d')!
  const stream = canvas.captureStream(30)
  const [track] = stream.getTracks()
  const draw = (now: number) => {
    if (track!.readyState === 'ended') return
    drawAt(pen, now / 1000)
    pen.fillText('模拟画面', canvas.width / 2, mark)
    requestAnimationFrame(draw)
  }
  draw(performance.now())
  return stream
}

function drawAt(pen: CanvasRenderingContext2D, seconds: number) {
  const { width, height } = pen.canvas
  const sky = pen.createLinearGradient(0, 0, 0, height)
  sky.addColorStop(0, '#7fb6f5')
  sky.addColorStop(0.6, '#fbe3c0')
  pen.fillStyle = sky
  pen.fillRect(0, 0, width, height)

  pen.fillStyle = '#fff3cf'
  pen.beginPath()
  pen.arc(width / 2 + Math.cos(seconds / 3) * 220, 380 + Math.sin(seconds / 3) * 60, 76, 0, 7)
  pen.fill()

  for (const [color, top, pace] of [
    ['#9cc3a5', 640, 14],
    ['#6fa283', 790, 26],
    ['#447a5f', 960, 44],
  ] as const) {
    pen.fillStyle = color
    pen.beginPath()
    pen.moveTo(0, height)
    for (let x = 0; x <= width; x += 12) {
      const along = (x + seconds * pace) / 110
      pen.lineTo(x, top + Math.sin(along) * 46 + Math.sin(along * 2.3) * 18)
    }
    pen.lineTo(width, height)
    pen.fill()
  }

  pen.fillStyle = 'rgb(255 255 255 / 85%)'
  pen.font = '30px sans-serif'
  pen.textAlign = 'center'
}
