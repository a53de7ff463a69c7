import { computed, ref, shallowRef, watch } from 'vue'
import type { UserInfo } from '@/cvk'
import { useOwnPicks } from '@/components/people/useOwnPicks'
import { onUnload, openerChannel, toast, useLeave } from '@/host'
import { type Person, store } from '@/store'
import { search } from '@/store/search'

/** What both pickers do: offer the opener's users, filter them, and hand over who was picked. */
export function usePicker() {
  useOwnPicks()
  const leave = useLeave()
  const opener = openerChannel()
  const options = shallowRef<PageMessages['pickOptions']>()
  opener.on('pickOptions', (given) => (options.value = given))

  const filterQuery = ref('')
  const filterUsers = computed(() => search.filterUsers(options.value?.users ?? [], filterQuery.value))
  const nobody = computed(() => {
    if (!options.value || filterUsers.value.length) return ''
    return filterQuery.value ? '没有找到相关的人' : '没有可以选择的人'
  })
  const showCategoryLabel = computed(() => options.value?.showCategoryLabel !== false && !filterQuery.value)

  const has = (users: UserInfo[] | undefined, { uid }: UserInfo) => !!users?.some((user) => user.uid === uid)
  const checkedUsers = computed(() =>
    store.state.pick.users.filter((user) => !has(options.value?.initialCheckedUsers, user)),
  )

  // Whoever was searched for has been found: the next one is looked for anew.
  watch(
    () => checkedUsers.value.length,
    (now, before) => now > before && (filterQuery.value = ''),
  )

  function remove(user: Person) {
    if (!has(options.value?.uncheckableUsers, user)) store.pickOrUnpickUser(user)
  }

  const clear = () => void (store.state.pick.users = [])
  let isAnswered = false
  onUnload(() => isAnswered || opener.emit('pickedNobody', filterQuery.value))

  /** The opener is back on top when it hears the answer, so that it can open a page itself. */
  function answer(users: UserInfo[]) {
    const { most = Infinity } = options.value ?? {}
    if (users.length > most) return toast(most > 0 ? `最多选择 ${most} 人` : '人数已满')
    isAnswered = true
    leave()
    opener.emit('pickedUsers', users)
    for (const user of users) opener.emit('pickedUser', user)
  }

  return { options, filterQuery, filterUsers, nobody, showCategoryLabel, checkedUsers, remove, clear, answer }
}
