import type { Ref } from 'vue'
import { $pickUser } from '@/app/pageHelpers'
import { PICK_ONE } from '@/app/routes'
import { isolated } from '@/base/isolated'
import { onShow, preparePage } from '@/host'
import { type ListedConversation, type Mention, type Person, store } from '@/store'
import { EVERYBODY } from './mentions'

interface Writing {
  text: Ref<string>
  field: Ref<HTMLTextAreaElement | undefined>
  /** who has been picked so far */
  mentions: Ref<Mention[]>
  focus(): Promise<void>
}

/** Opens the picker for whom an "@" calls. It need not be followed by somebody: whoever picks nobody writes on. */
export function useMentionPicker(
  { target, _target }: ListedConversation['conversation'],
  { text, field, mentions, focus }: Writing,
) {
  let isPicking = false
  onShow(() => {
    if (isPicking) void focus()
    isPicking = false
  })

  /** `at`: right behind the "@" */
  return async function pickMention(at: number) {
    // Who writes on while the picker is being fetched needs none; once it is there, what is typed looks for people.
    const isReady = await preparePage(PICK_ONE).then(
      () => true,
      () => false,
    )
    if (!isReady || field.value?.selectionEnd !== at) return
    isPicking = true
    const everybody = { uid: EVERYBODY, displayName: '所有人', portrait: _target.portrait }
    const members = store.getGroupMemberUserInfos(target, false)
    let end = at
    async function insert(words: string) {
      text.value = text.value.slice(0, end) + words + text.value.slice(end)
      end += words.length
      await focus()
      field.value!.selectionEnd = end
    }
    $pickUser({
      users: [everybody as Person, ...members],
      showCategoryLabel: false,
      /** Once for each person, when several are picked. */
      successCB({ uid, displayName }) {
        const name = isolated(displayName)
        mentions.value.push({ uid, displayName: name })
        void insert(`${end > at ? '@' : ''}${name} `)
      },
      cancelCB: insert,
    })
  }
}
