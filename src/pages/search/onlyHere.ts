/** Without a line only those messages are searched that are on the phone. */
export const onlyHere = { title: '只搜索了这部手机上的聊天记录', hint: '连上网络后会搜索全部' }
