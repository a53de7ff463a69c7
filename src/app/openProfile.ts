import { openPage, pageUrl } from '@/host'

/** Shows somebody's page. */
export const openProfile = (userId: string) => openPage(pageUrl('/pages/contact/UserDetailPage', { userId }))
