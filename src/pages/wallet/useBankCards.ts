import { ref } from 'vue'
import { appServerApi, type BankCard } from '@/api'
import { errorText } from '@/base/errors'

/** The user's cards as last read; undefined until they could be. */
export function useBankCards() {
  const cards = ref<BankCard[]>()
  const problem = ref('')

  async function load() {
    problem.value = ''
    try {
      cards.value = (await appServerApi.getBankCardList()).data
    } catch (error) {
      problem.value = errorText(error, '获取银行卡列表失败')
    }
  }

  return { cards, problem, load }
}
