import { flushPromises, mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { Conversation, ImageMessageContent, Message } from '@/cvk'
import type { ListedMessage } from '@/store'
import ImageMessageContentView from './ImageMessageContentView.vue'

it.each([
  ['a picture', '/files/a.jpg', true],
  ['no photo that takes long to draw', '/files/big-photo-a.jpg', false],
  ['none that is called a moving picture', '/files/big-photo-a.gif', false],
])('shows whole what its sender calls small: %s', async (_, path, isWhole) => {
  const content = Object.assign(new ImageMessageContent('', path), { imageWidth: 100, imageHeight: 100 })
  const message = new Message(new Conversation(0, 'lin'), content) as ListedMessage
  const view = mount(ImageMessageContentView, { props: { message } })
  await flushPromises()
  await import('@/host/media/tools')
  await flushPromises()
  expect(view.findAll('img').map((picture) => picture.attributes('src'))).toEqual(isWhole ? [path] : [])
})

it('takes the thumbnail away once the picture is there: it would show through a transparent one', async () => {
  const dot = 'R0lGODlhAQABAAAAACwAAAAAAQABAAACAkQBADs='
  const content = new ImageMessageContent('', '/files/a.gif', dot)
  const message = new Message(new Conversation(0, 'lin'), content) as ListedMessage
  const view = mount(ImageMessageContentView, { props: { message } })
  await flushPromises()
  const [small, whole] = view.findAll('img')
  expect(small!.attributes('src')).toContain(dot)
  ;(whole!.element as HTMLImageElement).decode = async () => {}
  await whole!.trigger('load')
  await flushPromises()
  expect(view.findAll('img').map((picture) => picture.attributes('src'))).toEqual(['/files/a.gif'])
})
