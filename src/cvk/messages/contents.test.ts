/*
 * Encodes and decodes message contents, with one table row for a content, the payload parts it
 * should turn into, its digest and its persist flag. The encoded payload is wrapped in a message
 * from lin in group g1, read back through Message.fromProtoMessage and compared with the content
 * it began as. The digest is asked of the decoded content, so a field lost on the way shows there
 * too. A last test compares the table with contentHandling, so a new type listed there needs a row
 * here.
 */
import { beforeEach, expect, it } from 'vitest'
import { fromBase64 } from '../base64'
import { toLong } from '../long'
import { Conversation } from '../model/Conversation'
import { ConversationType } from '../model/ConversationType'
import { Message } from '../model/Message'
import { giveTestNames } from '../testNames'
import * as im from './index'
import { contentHandling, type MessageContent, messageConfig, PersistFlag } from './index'

/**
 * Aliases for the last part of a row. The expected flag is written out by hand and not looked up
 * in contentHandling, so changing a flag there means changing the row as well.
 */
const { No_Persist: UNKEPT, Persist: KEPT, Persist_And_Count: COUNTED, Transparent: PASSED } = PersistFlag
/**
 * A string, so that the templates below can splice it without quotes into the expected JSON, as in
 * {"u":9007199254740993}, while toLong(uid) gives the value that the content holds.
 */
const uid = '9007199254740993' // an ordinary number would end it in 2
/**
 * The same id as the groupId that inGroup fills in, so a group notice and the message around it
 * speak of one group.
 */
const conversation = new Conversation(ConversationType.Group, 'g1')

// The expected digests show 群lin or 友lin and not the bare id lin, so the names have to be in place
// before a digest is asked for.
beforeEach(giveTestNames)

/**
 * Sets fields that a constructor doesn't take, such as text and streamId of the streaming
 * contents. It changes the given content and returns that same object, which keeps its class and
 * so its encode and digest.
 */
function put<T extends object>(content: T, fields: Partial<T>) {
  return Object.assign(content, fields)
}

/**
 * The title also makes the url, so article('一') has the url /一, and the id is left alone, which is
 * why the expected JSON has "id":"". The title ' 春 ' has spaces on purpose: the payload keeps
 * them, while the digest is expected as 春.
 */
function article(title: string) {
  return put(new im.Article(), { title, url: `/${title}`, cover: 'c', digest: 'd' })
}

/**
 * The notices' constructors are called without a group, so it is added here. The fields are spread
 * last and could therefore replace g1; memberId in the alias row comes in this way.
 */
function inGroup<T extends im.GroupNotificationContent>(notice: T, fields: Partial<T> = {}) {
  return put(notice, { groupId: 'g1', ...fields })
}

/** A content; what its payload holds beside type and mentions, `bytes` being the text in it; digest; flag. */
const cases: [MessageContent, object, string, PersistFlag][] = [
  [new im.TextMessageContent('你好😀'), { searchableContent: '你好😀' }, '你好😀', COUNTED],
  [new im.PTextMessageContent('嗨'), { searchableContent: '嗨' }, '嗨', KEPT],
  [
    put(new im.StreamingTextGeneratingMessageContent(), { text: '正在', streamId: 's1' }),
    { searchableContent: '正在', content: 's1' },
    '正在',
    PASSED,
  ],
  [
    put(new im.StreamingTextGeneratedMessageContent(), { text: '写好了', streamId: 's1' }),
    { searchableContent: '写好了', content: 's1' },
    '写好了',
    COUNTED,
  ],
  [
    put(new im.ImageMessageContent('/a.jpg', '//x/a.jpg', 'dGh1'), { imageWidth: 40, imageHeight: 30 }),
    {
      localMediaPath: '/a.jpg',
      remoteMediaUrl: '//x/a.jpg',
      mediaType: 1,
      bytes: 'thu',
      content: '{"w":40,"h":30}',
    },
    '[图片]',
    COUNTED,
  ],
  [
    new im.VoiceMessageContent('/a.mp3', '', 7),
    { localMediaPath: '/a.mp3', remoteMediaUrl: '', mediaType: 2, content: '{"duration":7}' },
    '[语音]',
    COUNTED,
  ],
  [
    new im.VideoMessageContent('/a.mp4', '', undefined, 12),
    { localMediaPath: '/a.mp4', remoteMediaUrl: '', mediaType: 3, content: '{"d":12,"duration":12}' },
    '[视频]',
    COUNTED,
  ],
  [
    new im.FileMessageContent('/a/表.xlsx', '', '', 9),
    {
      localMediaPath: '/a/表.xlsx',
      remoteMediaUrl: '',
      mediaType: 4,
      searchableContent: '表.xlsx',
      content: '9',
    },
    '[文件]表.xlsx',
    COUNTED,
  ],
  [
    put(new im.StickerMessageContent('', '//x/s.gif', 200, 100), { mediaType: 4 }),
    { localMediaPath: '', remoteMediaUrl: '//x/s.gif', mediaType: 4, bytes: '{"x":200,"y":100}' },
    '[表情]',
    COUNTED,
  ],
  [
    new im.LocationMessageContent('外滩', '31.240000', '121.490000', ''),
    { searchableContent: '外滩', bytes: '', content: '{"lat":"31.240000","long":"121.490000"}' },
    '位置',
    COUNTED,
  ],
  [
    new im.UserCardMessageContent(2, 'bar1', '摄影吧', '//x/p.png', 'me'),
    { content: 'bar1', bytes: '{"t":2,"d":"摄影吧","p":"//x/p.png","f":"me"}' },
    '[吧名片]摄影吧',
    COUNTED,
  ],
  [
    article(' 春 ').toLinkMessageContent(),
    { searchableContent: ' 春 ', bytes: '{"d":"d","u":"/ 春 ","t":"c"}' },
    '春',
    COUNTED,
  ],
  [
    put(new im.ArticlesMessageContent(), { topArticle: article('一'), subArticles: [article('二')] }),
    {
      bytes:
        '{"top":{"id":"","cover":"c","title":"一","url":"/一","digest":"d"},' +
        '"subArticles":[{"id":"","cover":"c","title":"二","url":"/二","digest":"d"}]}',
    },
    '一',
    COUNTED,
  ],
  [
    put(new im.CompositeMessageContent(), { title: '林和我的聊天记录' }),
    {
      localMediaPath: '',
      remoteMediaUrl: '',
      mediaType: 0,
      content: '林和我的聊天记录',
      bytes: '{"ms":[]}',
    },
    '[聊天记录]林和我的聊天记录',
    COUNTED,
  ],
  [
    put(new im.CallStartMessageContent(), { callId: 'c1', audioOnly: true, targetIds: ['a', 'b'] }),
    {
      content: 'c1',
      bytes: '{"s":0,"a":1,"ts":["a","b"],"t":"a","ty":0}',
      pushContent: '音视频通话邀请',
      pushData: '{"callId":"c1","audioOnly":true,"participants":["a","b"]}',
    },
    '[语音通话]',
    KEPT,
  ],
  [
    put(new im.CallAnswerMessageContent(), { callId: 'c1', audioOnly: true, inviteMessageUid: toLong(uid) }),
    { content: 'c1', bytes: '1', extra: `{"u":${uid}}` },
    '',
    UNKEPT,
  ],
  [put(new im.CallAnswerTMessageContent(), { callId: 'c1' }), { content: 'c1', bytes: '0' }, '', PASSED],
  [
    put(new im.CallModifyMessageContent(), { callId: 'c1', audioOnly: true }),
    { content: 'c1', bytes: '1' },
    '',
    UNKEPT,
  ],
  [
    put(new im.CallSignalMessageContent(), { callId: 'c1', payload: '{"sdp":"…"}' }),
    { content: 'c1', bytes: '{"sdp":"…"}' },
    '',
    PASSED,
  ],
  [
    put(new im.CallByeMessageContent(), { callId: 'c1', reason: 3, inviteMsgUid: toLong(uid) }),
    { content: 'c1', bytes: `{"r":3,"u":${uid}}`, pushData: `{"r":3,"u":${uid}}` },
    '',
    UNKEPT,
  ],
  [
    put(new im.CallAddParticipantMessageContent(), {
      callId: 'c1',
      initiator: 'lin',
      participants: ['me', 'a'],
      existParticipants: [{ userId: 'b' }],
    }),
    {
      content: 'c1',
      bytes:
        '{"initiator":"lin","audioOnly":0,"participants":["me","a"],' +
        '"existParticipants":[{"userId":"b"}],"autoAnswer":false}',
      pushData: '{"callId":"c1","audioOnly":false,"participants":["me","a"],"existParticipants":["b"]}',
    },
    '群lin邀请 您 群a 加入了通话',
    KEPT,
  ],
  [
    put(new im.CallMuteVideoMessageContent(), { callId: 'c1', videoMuted: true }),
    { content: 'c1', bytes: '{"existParticipants":[],"videoMuted":true}' },
    'mute video',
    UNKEPT,
  ],
  [
    new im.MultiCallOngoingMessageContent('c1', 'lin', true, ['a']),
    { content: 'c1', bytes: '{"initiator":"lin","audioOnly":1,"targets":["a"]}' },
    '群lin 发起的通话',
    PASSED,
  ],
  [
    new im.JoinCallRequestMessageContent('c1', 'p1'),
    { content: 'c1', bytes: '{"clientId":"p1"}' },
    '',
    PASSED,
  ],
  [
    new im.ConferenceInviteMessageContent('r1', 'lin', '周会', '议程', 5, true, false, true, '88'),
    {
      content: 'r1',
      pushContent: '会议邀请',
      bytes: '{"h":"lin","s":5,"t":"周会","d":"议程","audience":0,"advanced":1,"a":1,"p":"88"}',
    },
    '[会议邀请]',
    COUNTED,
  ],
  [
    new im.ConferenceChangeModeContent('r1', true),
    { content: 'r1', bytes: '{"a":true}' },
    '...digest...',
    PASSED,
  ],
  [new im.ConferenceKickoffMemberContent('r1'), { content: 'r1' }, '...digest...', PASSED],
  [
    new im.ConferenceCommandMessageContent('r1', im.ConferenceCommandType.HANDUP, undefined, true),
    { content: 'r1', bytes: '{"t":7,"u":null,"b":true}' },
    '...digest...',
    PASSED,
  ],
  [
    new im.MarkUnreadMessageContent(toLong(uid), toLong(5)),
    { bytes: `{"u":${uid},"t":5}` },
    '...digest...',
    UNKEPT,
  ],
  [new im.EnterChannelChatMessageContent(), {}, '...digest...', PASSED],
  [new im.LeaveChannelChatMessageContent(), {}, '...digest...', PASSED],
  [new im.ChannelMenuEventMessageContent({ key: 'm1' }), { content: '{"key":"m1"}' }, '...digest...', PASSED],
  [new im.DeleteMessageContent('lin', toLong(uid)), { content: 'lin', bytes: uid }, '...digest...', UNKEPT],
  [new im.TypingMessageContent(im.TypingMessageContent.TYPING_LOCATION), { content: '3' }, '', PASSED],
  [
    put(new im.PCLoginRequestMessageContent(), { platform: 3, sessionId: 's1' }),
    { mediaType: 4, bytes: '{"p":3,"t":"s1"}' },
    '[PC请求登录]',
    UNKEPT,
  ],
  [
    new im.RecallMessageNotification('lin', toLong(uid)),
    { content: 'lin', bytes: uid },
    '群lin撤回了一条消息',
    KEPT,
  ],
  [new im.TipNotification('已静音'), { content: '已静音' }, '已静音', KEPT],
  [new im.FriendGreetingNotification(), {}, '以上是打招呼的内容', KEPT],
  [new im.FriendAddedNotification(), {}, '你们已经是好友了，可以开始聊天了。', KEPT],
  [
    put(new im.RichNotificationMessageContent(), { title: '账单', desc: '三月', exName: '银行' }),
    { pushContent: '账单', content: '三月', bytes: '{"exName":"银行"}' },
    '账单',
    COUNTED,
  ],
  [new im.StartSecretChatNotification(), {}, '密聊会话不可用', COUNTED],
  [
    inGroup(new im.CreateGroupNotification('lin', '春游')),
    { bytes: '{"g":"g1","n":"春游","o":"lin"}' },
    '群lin创建了群组 春游',
    KEPT,
  ],
  [
    inGroup(new im.AddGroupMemberNotification('lin', ['a', 'b'])),
    { bytes: '{"g":"g1","o":"lin","ms":["a","b"]}' },
    '群lin邀请: 群a 群b加入了群组',
    UNKEPT,
  ],
  [
    inGroup(new im.KickoffGroupMemberNotification('lin', ['me', 'a'])),
    { bytes: '{"g":"g1","ms":["me","a"],"o":"lin"}' },
    '群lin把  您 群a 移除了群组',
    UNKEPT,
  ],
  [
    inGroup(new im.KickoffGroupMemberVisibleNotification('lin', ['a'])),
    { bytes: '{"g":"g1","ms":["a"],"o":"lin"}' },
    '群lin把  群a 移除了群组',
    KEPT,
  ],
  [
    inGroup(new im.QuitGroupNotification('lin')),
    { bytes: '{"g":"g1","o":"lin"}' },
    '群lin退出了群组',
    UNKEPT,
  ],
  [
    inGroup(new im.QuitGroupVisibleNotification('lin')),
    { bytes: '{"g":"g1","o":"lin"}' },
    '群lin退出了群组',
    KEPT,
  ],
  [
    inGroup(new im.DismissGroupNotification('lin')),
    { bytes: '{"g":"g1","o":"lin"}' },
    '群lin解散了群组',
    KEPT,
  ],
  [
    inGroup(new im.TransferGroupOwnerNotification('lin', 'a')),
    { bytes: '{"g":"g1","o":"lin","m":"a"}' },
    '群lin把群转让给了 群a',
    KEPT,
  ],
  [
    inGroup(new im.ChangeGroupNameNotification('lin', '秋游')),
    { bytes: '{"g":"g1","n":"秋游","o":"lin"}' },
    '群lin修改群名称为：秋游',
    KEPT,
  ],
  [
    inGroup(new im.ModifyGroupAliasNotification('lin', '小林'), { memberId: 'a' }),
    { bytes: '{"g":"g1","n":"小林","o":"lin","m":"a"}' },
    '友lin修改友a的群昵称为小林',
    KEPT,
  ],
  [inGroup(new im.ChangeGroupPortraitNotification('lin')), { bytes: '{"g":"g1","o":"lin"}' }, '', KEPT],
  [
    inGroup(new im.GroupMuteNotificationContent('lin', 1)),
    { bytes: '{"g":"g1","o":"lin","n":"1"}' },
    '群lin 开启了全员禁言',
    KEPT,
  ],
  [
    inGroup(new im.GroupJoinTypeNotificationContent('lin', 2)),
    { bytes: '{"g":"g1","o":"lin","n":"2"}' },
    '群lin 关闭了加入群组功能',
    KEPT,
  ],
  [
    inGroup(new im.GroupPrivateChatNotificationContent('lin', 0)),
    { bytes: '{"g":"g1","o":"lin","n":"0"}' },
    '群lin 开启了成员私聊',
    KEPT,
  ],
  [
    inGroup(new im.GroupSetManagerNotificationContent('lin', 1, ['a', 'b'])),
    { bytes: '{"g":"g1","o":"lin","n":"1","ms":["a","b"]}' },
    '群lin把  群a 群b 设置为了管理员',
    KEPT,
  ],
  [
    inGroup(new im.MuteGroupMemberNotificationContent('lin', 0, ['a'])),
    { bytes: '{"g":"g1","o":"lin","n":"0","ms":["a"]}' },
    '群lin把 群a取消了禁言',
    KEPT,
  ],
  [
    inGroup(new im.AllowGroupMemberNotificationContent('lin', 1, ['a'])),
    { bytes: '{"g":"g1","o":"lin","n":"1","ms":["a"]}' },
    '群lin把 群a允许群禁言时发言',
    KEPT,
  ],
  [
    inGroup(new im.ModifyGroupExtraNotification('lin', '{}')),
    { bytes: '{"g":"g1","n":"{}","o":"lin"}' },
    '友lin修改群附加信息为{}',
    KEPT,
  ],
  [
    inGroup(new im.ModifyGroupMemberExtraNotification('lin', '{}')),
    { bytes: '{"g":"g1","n":"{}","o":"lin","m":""}' },
    '友lin修改群成员信息为{}',
    KEPT,
  ],
  [new im.TestCustomMessageContent('试'), { searchableContent: '试' }, '试', KEPT],
  [new im.TestCustomNotificationMessageContent('试'), { content: '试' }, '试', KEPT],
  [new im.GiftMessageContent(7, 3), { content: '{"id":7,"num":3}' }, '赞赏消息', COUNTED],
]

// The last three rows are custom kinds, which the loop in contents.ts doesn't register. This has
// to run before the tests, since the flag is looked up in messageConfig by type.
im.CustomMessageConfig.registerCustomMessages(messageConfig)

// The class name goes in front of the row because %s takes the first value as the title of the
// test. With "as const" the row stays a tuple, so the callback's parameters keep their separate
// types; a plain array would give them one union type.
it.each(cases.map((one) => [one[0].constructor.name, ...one] as const))(
  '%s',
  (_, content, parts, digest, flag) => {
    const payload = content.encode()
    // The trip through JSON drops keys whose value is undefined, so a row lists just the parts
    // that would really be sent. The type and the mentions are taken out here because they are
    // checked apart from the rest.
    const { type, mentionedType, mentionedTargets, binaryContent, ...held } = JSON.parse(
      JSON.stringify(payload),
    )
    // Compared with undefined and not tested for truth, because an empty binaryContent is a result
    // of its own: the location row expects bytes to be ''. Decoding makes rows readable and shows
    // double encoding: the image row passes in 'dGh1' and expects 'thu', whereas a second round of
    // base64 would leave 'dGh1' here.
    const bytes = binaryContent === undefined ? {} : { bytes: fromBase64(binaryContent) }
    expect({ ...held, ...bytes }).toEqual(parts)
    // No row mentions anyone, so the mention type stays 0 and the list of targets is empty, not
    // absent.
    expect([type, mentionedType, mentionedTargets]).toEqual([content.type, 0, []])

    // The uid goes in as a string, since a JSON number would lose its last digit when parsed. The
    // JSON copy made below hands the decoder plain data that shares no object with the content
    // under test.
    const native = { conversation, from: 'lin', messageUid: uid, content: payload }
    const message = Message.fromProtoMessage(JSON.parse(JSON.stringify(native)))!
    const { pushContent, extra } = payload
    // Encoding can add a pushContent or extra that the content itself never held, such as 音视频通话邀请
    // for a call's start, and the decoded content carries them. They are therefore copied onto the
    // original before comparing. Where they are undefined this does no harm, as toEqual ignores
    // undefined properties.
    expect(message.messageContent).toEqual(put(content, { pushContent, extra }))
    // The digest takes the message as well as the content, so the decoded pair is used together.
    expect(message.messageContent.digest(message)).toBe(digest)
    // The flag is asked of the registry by type, which also shows that the type was registered
    // with the flag that the row names.
    expect(messageConfig.getMessageContentPersitFlag(type)).toBe(flag)
  },
)

// Works in one direction: a type in contentHandling without a row fails, while a row whose type
// contentHandling lacks would pass here.
it('leaves no kind of message out of the table above', () => {
  // 0 is added by hand, so that no row is demanded for it.
  const shown = new Set([0, ...cases.map(([{ type }]) => type)])
  // Object.keys gives strings while the set holds numbers, so without Number no type would be
  // found and all of them would be reported. Comparing the leftover list with [] makes a failure
  // print the types that lack a row.
  expect(Object.keys(contentHandling).filter((type) => !shown.has(Number(type)))).toEqual([])
})
