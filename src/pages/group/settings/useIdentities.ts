import { onScopeDispose, shallowReactive } from 'vue'
import { appServerApi, type IdentityKind } from '@/api'
import { errorText } from '@/base/errors'
import { useEvent } from '@/components/useEvent'
import { cvk, EventType } from '@/cvk'
import { keepFresh } from '@/components/keepFresh'
import { groupIdentityCache } from '@/services/GroupIdentityCache'

/**
 * A group's own identities and who carries them, for the pages that change them: unlike the cache, a failed read says
 * so. Follows the members.
 */
export function useIdentities(groupId: string) {
  const identities = shallowReactive({
    kinds: [] as IdentityKind[],
    /** member id → identity id */
    carried: new Map<string, number>(),
    state: 'loading' as 'loading' | 'ready' | 'failed',
    problem: '',
    load,
    /** After a write: what the rest of the app knows is out of date. */
    changed() {
      groupIdentityCache.clearGroupCache(groupId)
      return load()
    },
  })

  let newest = 0
  async function load() {
    const mine = ++newest
    try {
      const [kinds, carried] = await Promise.all([
        appServerApi.getIdentityKinds(groupId),
        appServerApi.getGroupIdentitys(groupId),
      ])
      if (mine !== newest) return
      identities.kinds = kinds
      identities.carried = new Map(carried.map((row) => [row.memberId, Number(row.identityId)]))
      identities.state = 'ready'
    } catch (error) {
      if (mine !== newest) return
      identities.problem = errorText(error, '加载失败，请重试')
      identities.state = 'failed'
    }
  }

  keepFresh(load)
  useEvent(cvk.eventEmitter, EventType.GroupMembersUpdate, (id: string) => id === groupId && void load())
  onScopeDispose(() => newest++)
  return identities
}
