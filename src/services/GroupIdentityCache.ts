import { type GroupIdentity, identities } from '@/api/identities'
import { logAt } from '@/base/log'
import { session } from '@/base/session'
import { ConnectionStatus, cvk, EventType } from '@/cvk'

interface GroupEntry {
  rawData: GroupIdentity[]
  /** member id → title */
  memberMap: Map<string, string>
}

interface Load {
  entry: Promise<GroupEntry>
  /** when it arrived; while it is under way it can't grow old */
  at: number
}

const KEPT_FOR = 300000
const nothing = (): GroupEntry => ({ rawData: [], memberMap: new Map() })

/**
 * The titles that members carry in their groups. No reading fails: without an answer nobody has a title, until it is
 * time to ask again.
 */
export class GroupIdentityCache {
  private loads = new Map<string, Load>()

  async getGroupIdentities(groupId: string) {
    return (await this.load(groupId)).memberMap
  }

  async getGroupIdentitiesRaw(groupId: string) {
    return (await this.load(groupId)).rawData
  }

  async getUserIdentity(groupId: string, memberId: string) {
    if (!memberId) return ''
    return (await this.load(groupId)).memberMap.get(memberId) ?? ''
  }

  async getMembersByIdentityId(groupId: string, identityId: string | number) {
    return (await this.load(groupId)).rawData.filter((row) => String(row.identityId) === String(identityId))
  }

  async getMembersByIdentityName(groupId: string, identityName: string) {
    return (await this.load(groupId)).rawData.filter((row) => row.identityName === identityName)
  }

  /** What is under way still reaches those who wait for it; later readers ask anew. */
  clearGroupCache(groupId: string) {
    this.loads.delete(groupId)
  }

  clearAllCache() {
    this.loads.clear()
  }

  refreshGroupCache(groupId: string) {
    this.clearGroupCache(groupId)
    return this.load(groupId)
  }

  private load(groupId: string): Promise<GroupEntry> {
    if (!groupId) return Promise.resolve(nothing())
    const known = this.loads.get(groupId)
    if (known && Date.now() - known.at < KEPT_FOR) return known.entry
    const load: Load = { entry: this.fetch(groupId), at: Infinity }
    this.loads.set(groupId, load)
    void load.entry.then(() => (load.at = Date.now()))
    return load.entry
  }

  private async fetch(groupId: string): Promise<GroupEntry> {
    try {
      const rows = await identities.getGroupIdentitys(groupId)
      const rawData = Array.isArray(rows) ? rows : []
      const titled = rawData.filter((row) => row.memberId && row.identityName)
      return { rawData, memberMap: new Map(titled.map((row) => [row.memberId, row.identityName])) }
    } catch (error) {
      logAt('error', __AT__, '获取群成员身份失败:', groupId, error)
      return nothing()
    }
  }
}

export const groupIdentityCache = new GroupIdentityCache()
// Whoever is called something else now is a member who has changed.
cvk.eventEmitter.on(EventType.GroupMembersUpdate, (groupId: string) =>
  groupIdentityCache.clearGroupCache(groupId),
)
// What couldn't be had without a connection can be asked for again.
cvk.eventEmitter.on(EventType.ConnectionStatusChanged, (status) => {
  if (status === ConnectionStatus.ConnectionStatusConnected) groupIdentityCache.clearAllCache()
})
session.attach({ end: () => groupIdentityCache.clearAllCache() })
