import { systemInfo } from '@/host'
import { askPermission } from '@/services/askPermission'

/** Asks for the album before a code goes there. */
export const maySaveCode = (whose: '群' | '吧' | '' = '') =>
  askPermission(
    parseInt(systemInfo().osVersion) >= 13 ? 'READ_MEDIA_IMAGES' : 'WRITE_EXTERNAL_STORAGE',
    '权限使用说明',
    `需要您开启存储权限，以便将${whose}二维码保存到相册中，方便您分享给好友。我们不会访问您相册中的其他图片。`,
    `存储权限未获得，此权限用于保存${whose}二维码到相册，请前往设置中打开`,
  )
