import { reactive, ref } from 'vue'
import type { OwnProfile } from '@/api'
import { useChanges } from '@/components/forms/useChanges'
import { useSubmit } from '@/components/forms/useSubmit'
import { toast, useLeave } from '@/host'
import { userStore } from '@/store'
import { saveProfile } from './saveProfile'

type Field = 'displayName' | 'signature' | 'school' | 'address'

interface Options {
  /** what is saved of what was typed */
  clean?: (text: string) => string
  /** says what is wrong with the text, if anything */
  check?: (text: string) => string | undefined
  saved?: string
}

/**
 * Edits one text of the user's own profile. It begins with what is stored, saves nothing before that is known, and
 * what was typed stays until the server has it.
 */
export function useFieldEditor(
  field: Field,
  { clean = (text) => text, check, saved = '保存成功' }: Options = {},
) {
  const leave = useLeave()
  const text = ref('')
  const changes = useChanges(() => ({ [field]: clean(text.value) }))
  const editor = reactive({
    text,
    isChanged: changes.areMade,
    state: 'loading' as 'loading' | 'failed' | 'ready',

    async load() {
      editor.state = 'loading'
      begin(await userStore.getUserInfo())
    },

    async save() {
      const problem = check?.(clean(text.value))
      if (problem) return toast(problem)
      if (!changes.areMade() || (await submit())) leave()
    },
  })

  function begin(profile: OwnProfile | undefined) {
    if (!profile) {
      editor.state = 'failed'
      return toast('获取用户信息失败')
    }
    text.value = profile[field] ?? ''
    changes.begin()
    editor.state = 'ready'
  }

  const { submit } = useSubmit(
    async () => {
      await saveProfile(changes.take())
      toast(saved, { icon: 'success' })
    },
    { loading: '保存中...' },
  )

  const known = userStore.state.userInfo
  if (known) begin(known)
  else void editor.load()
  return editor
}

export type FieldEditor = ReturnType<typeof useFieldEditor>
