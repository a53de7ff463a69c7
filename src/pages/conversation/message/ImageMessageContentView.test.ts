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
