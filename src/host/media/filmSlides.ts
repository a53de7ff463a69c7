import type PhotoSwipe from 'photoswipe'
import { isThere } from './isThere'

/** Plays the films among the viewer's slides; only the one in view runs. */
export function showFilms(viewer: PhotoSwipe) {
  viewer.addFilter('isContentZoomable', (zoomable, { type }) => zoomable && type !== 'video')
  viewer.addFilter('useContentPlaceholder', (used, { type }) => used && type !== 'video')
  viewer.on('contentLoad', (event) => {
    const { content } = event
    if (content.type !== 'video') return
    event.preventDefault()
    content.element = filmElement(content.data.src!, content.data.msrc)
    content.state = 'loading'
    content.onLoaded()
  })
  viewer.on(
    'contentActivate',
    ({ content }) =>
      void filmOf(content.element)
        ?.play()
        .catch(() => {}),
  )
  viewer.on('contentDeactivate', ({ content }) => filmOf(content.element)?.pause())
  viewer.on('contentDestroy', ({ content }) => filmOf(content.element)?.removeAttribute('src'))
  // The film's own controls need their taps.
  viewer.on('pointerDown', (event) => {
    const film = (event.originalEvent.target as Element).closest('video')
    if (film && event.originalEvent.clientY > film.getBoundingClientRect().bottom - 80) event.preventDefault()
  })
}

const filmOf = (element?: HTMLElement) => element?.querySelector('video')

function filmElement(url: string, poster = '') {
  const frame = document.createElement('div')
  const film = Object.assign(document.createElement('video'), {
    src: url,
    poster,
    controls: true,
    playsInline: true,
  })
  film.style.cssText = 'width:100%;height:100%;object-fit:contain'
  const explain = async () => {
    const words = Object.assign(document.createElement('p'), {
      textContent: (await isThere(url)) ? '这部手机播放不了这段视频，可以保存后打开' : '视频打不开',
    })
    words.style.cssText = 'display:grid;place-items:center;height:100%;color:#fff'
    frame.replaceChildren(words)
  }
  film.onerror = explain
  // Of a kind that it knows in part, a browser plays the sound alone.
  film.onloadeddata = () => void (film.videoWidth || explain())
  frame.append(film)
  return frame
}
