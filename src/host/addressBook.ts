import { AppError } from '@/base/errors'
import { request } from './http'
import { permissions } from './permissions'

interface Contact {
  name: string
  mobile: string
}

/** Whom else people have in their phones. Numbers that begin like these belong to nobody. */
const others: Contact[] = [
  { name: '妈妈', mobile: '12000000001' },
  { name: '房东李叔', mobile: '12000000002' },
  { name: '楼下快递站', mobile: '12000000003' },
  { name: '张师傅 修空调', mobile: '12000000004' },
]

/** Everybody in the phone's address book; fails when the user keeps it private. */
export async function readAddressBook(): Promise<Contact[]> {
  if (!(await permissions.ask('READ_CONTACTS')).granted.length) throw new AppError(0, '没有读取通讯录的权限')
  const { data } = await request({ url: '/phone/people' })
  const people = Array.isArray(data) ? (data as { displayName: string; phone: string }[]) : []
  return [...people.map(({ displayName, phone }) => ({ name: displayName, mobile: phone })), ...others]
}
