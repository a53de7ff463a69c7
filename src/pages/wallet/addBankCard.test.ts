import { expect, test } from 'vitest'
import { openInPhone } from '../openInPhone'
import addBankCard from './addBankCard.vue'

test('the bank follows the number until the user has written it', async () => {
  const phone = await openInPhone(addBankCard)
  const [cardNo, bankName] = phone.top().findAll('input')
  const bankOf = async (number: string) => {
    await cardNo!.setValue(number)
    return bankName!.element.value
  }
  expect(await bankOf('6225881234567890')).toBe('招商银行')
  expect(await bankOf('6228481234567890')).toBe('')
  expect(await bankOf('6225881234567890')).toBe('招商银行')
  await bankName!.setValue('招商银行深圳分行')
  expect(await bankOf('6225881234567891')).toBe('招商银行深圳分行')
})
