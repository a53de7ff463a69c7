import { expect, test, vi } from 'vitest'
import { barsApi } from '@/api/bars'
import { openInPhone } from '../../openInPhone'
import editBlock from './editBlock.vue'

test('a section keeps the icon that another phone gave it while its name was typed here', async () => {
  let saved = { id: '7', name: '云图', icon: '📷' }
  vi.spyOn(barsApi, 'getBbsModuleList').mockImplementation(async () => ({
    code: 200,
    msg: '',
    data: [saved],
  }))
  vi.spyOn(barsApi, 'updateBbsModule').mockImplementation(async ({ id, name, icon }) => {
    saved = { id, name, icon }
  })
  const phone = await openInPhone(editBlock, { id: '7', bbsId: '1' })
  await phone.top().get('input').setValue('云的照片')
  saved = { ...saved, icon: '🌈' }
  await phone.tap('返回')
  expect(phone.screen.text()).toContain('修改还没有保存')
  await phone.tap('继续编辑')
  await phone.tap('保存修改')
  expect(saved).toEqual({ id: '7', name: '云的照片', icon: '🌈' })
})
