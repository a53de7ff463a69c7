import { Config } from '@/base/config'
import { AppError } from '@/base/errors'
import { logAt } from '@/base/log'
import { session } from '@/base/session'
import { cvk, UserInfo } from '@/cvk'
import { type Answer, hasImModule, notHere, request } from '@/host'

export interface Organization {
  id: string
  name: string
  portrait?: string
  parentId?: string
}

export interface Employee {
  /** the person's user id */
  employeeId: string
  name: string
  portrait?: string
  gender?: number
  mobile?: string
  email?: string
  updateDt?: number
}

export interface OrganizationEx extends Organization {
  subOrganizations: Organization[]
  employees: Employee[]
}

const REFUSED = 401

/** Signed in when first asked; calls that come meanwhile wait for it. */
let token: Promise<string> | undefined
session.attach({ end: () => (token = undefined) })

const ask = (path: string, body: object, headers = {}) =>
  request({ url: Config.ORGANIZATION_SERVER + path, method: 'POST', body, headers, signal: session.signal })

function accept<T>({ status, data }: Answer): T {
  if (status !== 200) throw new AppError(status, `request error, status code: ${status}`)
  if (data?.code !== 0) throw new AppError(data?.code ?? -1, data?.message || '组织架构服务不可用')
  return data.result
}

async function login(): Promise<string> {
  const authCode = await new Promise<string>((done, fail) => {
    const failed = (code: number) => {
      logAt('warn', __AT__, 'getAuthCode error', code)
      fail(new AppError(-1, hasImModule() ? '未登录，或服务不可用' : notHere('查看组织架构')))
    }
    void cvk.getAuthCode('admin', 2, '', done, failed)
  })
  const answer = await ask('/api/user_login', { authCode })
  accept(answer)
  return answer.headers?.get('authtoken') ?? ''
}

async function _post<T>(path: string, body: object = {}): Promise<T> {
  if (!Config.ORGANIZATION_SERVER) throw new AppError(-1, 'ORGANIZATION_SERVER 未配置')
  const asUser = async () => {
    const mine = (token ??= login())
    try {
      const answer = await ask(path, body, { authorization: `Bearer ${await mine}` })
      if (answer.data?.code === REFUSED && token === mine) token = undefined
      return answer
    } catch (error) {
      // Whoever asks next signs in anew.
      if (token === mine) token = undefined
      throw error
    }
  }
  const answer = await asUser()
  return accept(answer.data?.code === REFUSED ? await asUser() : answer)
}

/** The directory of companies, which is a server of its own. */
export const organizationServerApi = {
  getRootOrganization: () => _post<Organization[]>('/api/organization/root'),
  getOrganizationEx: (id: string) => _post<OrganizationEx>('/api/organization/query_ex', { id }),
  getOrganizations: (ids: string[]) => _post<Organization[]>('/api/organization/query_list', { ids }),

  /** From the organization up to its root. */
  async getOrganizationPath(id: string): Promise<Organization[]> {
    const [found] = await organizationServerApi.getOrganizations([id])
    if (!found) return []
    const above = found.parentId ? await organizationServerApi.getOrganizationPath(found.parentId) : []
    return [found, ...above]
  },

  getRelationShip: (employeeId: string) => _post<unknown>('/api/relationship/employee', { employeeId }),
  getOrgEmployees: (ids: string[]) => _post<unknown>('/api/organization/employees', { ids }),
  getOrganizationEmployees: async (ids: string[]) =>
    organizationServerApi.getEmployeeList(
      await _post<string[]>('/api/organization/batch_employees', { ids }),
    ),
  getEmployee: (employeeId: string) => _post<Employee>('/api/employee/query', { employeeId }),
  getEmployeeEx: (employeeId: string) => _post<unknown>('/api/employee/query_ex', { employeeId }),
  getEmployeeList: (employeeIds: string[]) => _post<Employee[]>('/api/employee/query_list', { employeeIds }),
  searchEmployee: (organizationId: string, keyword: string) =>
    _post<Employee[]>('/api/employee/search', { organizationId, keyword }),

  employeeToUserInfo(employee: Employee): UserInfo {
    const { employeeId: uid, name, gender, mobile, email, updateDt } = employee
    const portrait = employee.portrait || Config.DEFAULT_PORTRAIT_URL
    const told = { uid, name, displayName: name, portrait, gender, mobile, email, updateDt }
    return Object.assign(new UserInfo(), told, { type: 1, deleted: 0 })
  },
}
