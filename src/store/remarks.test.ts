import { expect, test } from 'vitest'
import { UserInfo } from '@/cvk'
import { _patchAndSortUserInfos } from './people'
import { calledName } from './remarks'
import { contactState } from './state'

test('friends are called by the name that the user gave them, as soon as they have one', () => {
  const ye = { userId: 'ye', displayName: '叶知秋' }
  const friend = (friendAlias: string) =>
    _patchAndSortUserInfos([Object.assign(new UserInfo(), { uid: 'ye', displayName: '叶知秋', friendAlias })])

  contactState.friendList = friend('')
  expect(calledName(ye)).toBe('叶知秋')
  contactState.friendList = friend('叶老师')
  expect(calledName(ye)).toBe('叶老师')
  expect(calledName({ userId: '', displayName: '已注销用户' })).toBe('已注销用户')
})
