import { reactive } from 'vue'
import type { OwnProfile } from '@/api'
import { useSubmit } from '@/components/forms/useSubmit'
import { useUnsaved } from '@/components/forms/useUnsaved'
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
  const editor = reactive({
    text: '',
    before: '',
    /** It may have arrived though no answer did: then the text of before is a change as well. */
    isTried: false,
    get isChanged(): boolean {
      return editor.isTried || editor.text !== editor.before
    },
    state: 'loading' as 'loading' | 'failed' | 'ready',

    async load() {
      editor.state = 'loading'
      begin(await userStore.getUserInfo())
    },

    async save() {
      const text = clean(editor.text)
      const problem = check?.(text)
      if (problem) return toast(problem)
      if (text === editor.before && !editor.isTried) return leave()
      if (await submit(text)) leave()
    },
  })

  function begin(profile: OwnProfile | undefined) {
    if (!profile) {
      editor.state = 'failed'
      return toast('获取用户信息失败')
    }
    editor.before = editor.text = profile[field] ?? ''
    editor.state = 'ready'
  }

  const { submit } = useSubmit(
    async (text: string) => {
      editor.isTried = true
      await saveProfile({ [field]: text })
      toast(saved, { icon: 'success' })
    },
    { loading: '保存中...' },
  )

  const known = userStore.state.userInfo
  if (known) begin(known)
  else void editor.load()
  useUnsaved(() => editor.isChanged)
  return editor
}

export type FieldEditor = ReturnType<typeof useFieldEditor>
