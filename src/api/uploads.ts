import { Config } from '@/base/config'
import { errorText } from '@/base/errors'
import { showLoading, toast, uploadFile as sendFile } from '@/host'
import { accept, asUser, unanswered } from './core'

export const uploads = {
  /** Keeps a picked file, or data, on the app server and gives its address; of a film also the first frame. */
  async uploadFile(
    file: string | Blob,
    {
      signal: end,
      ...options
    }: { poster?: Blob; onProgress?: (percent: number) => void; signal?: AbortSignal } = {},
  ): Promise<string> {
    const answer = await asUser(({ headers, signal: session }) => {
      const url = `${Config.APP_SERVER}/ossfile/upload`
      const signal = end ? AbortSignal.any([session, end]) : session
      return sendFile({ url, file, name: 'file', headers, signal, ...options }).catch(unanswered)
    })
    return accept<string>(answer, '上传失败').data
  },

  /** The same with a loading sign, and a word to the user when it fails. */
  async uploadimgFile(
    path: string,
    onSuccess: (reply: { data: string }) => void,
    onFail?: (error: unknown) => void,
  ) {
    const wait = showLoading('文件上传中')
    let data
    try {
      data = await uploads.uploadFile(path)
    } catch (error) {
      toast(errorText(error))
      return onFail?.(error)
    } finally {
      wait.end()
    }
    onSuccess({ data })
  },
}
