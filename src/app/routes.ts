import type { Route, Tab, TitleButton } from '@/host'

// Addresses that several places lead to.
export const SIGN_IN = '/pages/login/LoginPage'
export const CHAT_LIST = '/pages/chat/index'
export const CHAT_PAGE = '/pages/conversation/ConversationPage'
export const PICK_ONE = '/pages/pick/PickSingleUserPage'

/** The page draws its own header; the title shows until it is there. */
const own = (title = '') => ({ title, own: true })

/** Every page by its folder and file, with the title of the bar that the shell draws; null where nothing opens. */
const pages: Record<string, Record<string, string | ReturnType<typeof own> | null>> = {
  pages: {
    SplashPage: own(),
  },
  'pages/HelpFeedback': {
    index: '帮助与反馈',
  },
  'pages/activity': {
    ActivityListPage: own(),
    ActivityPublishPage: '发布活动',
    ActivityDetailPage: own('活动详情'),
    ActivityManagePage: own('我的活动'),
  },
  'pages/article': {
    ArticleDetail: own('文章详情'),
  },
  'pages/bar': {
    BarMainPage: own(),
    BarHome: own(),
    PublishPosts: own(),
    SelfHome: own(),
    BarDetail: own(),
    BarCreate: own(),
    SelfBarDetail: '',
    BarSettings: own('设置'),
    MyBarHome: own('我的主页'),
    BarSelect: own('选择'),
    BarBackgroundSettings: '背景设置',
    BarSquarePage: own('吧广场'),
    BarMainSetting: own('贴吧设置'),
    BarMainInformation: '贴吧信息',
    BarManage: '贴吧管理',
  },
  'pages/bar/barManage': {
    blockManage: '帖子板块管理',
    BarIDetailnformation: '贴吧资料',
    editBlock: '板块管理',
    addBlock: '新建板块',
  },
  'pages/card': {
    EditCard: own('编辑名片'),
    EditField: own('资料编辑'),
    EditData: own('资料信息'),
    CardDetail: own('名片详情'),
    CardDetails: own('名片详情'),
    Groups: own('社群'),
    MyCard: own('我的名片'),
    CardComponent: own('名片'),
    EditMoreSocial: own('其他社交媒体'),
    CardComment: own('名片留言'),
  },
  'pages/chat': {
    index: own(),
  },
  'pages/commission': {
    CommissionPage: own('邀请分佣'),
  },
  'pages/complaint': {
    ComplaintPage: own('投诉'),
    moreComplaint: own('更多'),
  },
  'pages/contact': {
    SearchUserPage: '添加好友',
    OrganizationTreePage: '组织结构',
    ChannelListPage: ' 频道列表',
    UserDetailPage: own(),
    FriendRequestDetailPage: '好友请求',
    ContactListPage: '通讯录',
    NewFriendListPage: '新的朋友',
    JustChattingFriendListPage: '仅聊天的朋友',
    GroupListPage: '我的群组',
    NewFriendDetailPage: '申请添加好友',
    SelectGroupPage: own('选择分组'),
    FriendRemarkPage: own('设置备注和分组'),
  },
  'pages/contacts': {
    ContactsPage: '通讯录朋友',
  },
  'pages/conversation': {
    ConversationPage: own('会话详情'),
    FileReceivePreviewPage: own('文件预览'),
    GroupAttribute: own(),
    SingleConversationInfoPage: '聊天信息',
    GroupConversationManagePage: own(),
    GroupConversationInfoPage: '群会话信息',
    GroupAnnouncementEdit: own('编辑群公告'),
    GroupDescriptionEdit: own('编辑群介绍'),
  },
  'pages/conversation/message': {
    CompositeMessagePage: '组合消息预览',
    ReadUsersListView: own('已读人员列表'),
  },
  'pages/conversation/message/content': {
    BarCardMessageContentView: null,
  },
  'pages/conversation/message/forward': {
    ForwardMessagePage: '消息转发',
  },
  'pages/conversationList': {
    ConversationListPage: '消息',
    ChooseChat: own('选择一个聊天'),
  },
  'pages/discovery': {
    DiscoveryPage: '发现',
    ChatroomListPage: '聊天室列表',
    FindGroup: '附近',
    FindPeople: '附近',
    ShopPage: own(),
    AIPage: own(),
    VideoPage: own('视频'),
    GamePage: own('游戏'),
    CommunityPage: own(),
    ActivityPage: own(),
    NewsPage: own(),
    AIToolPage: own('新年AI'),
    AIChat: own('AI助手'),
    AICouplets: own('AI春联'),
    AIBlessing: own('AI祝福语'),
    AIJoke: own('AI笑话'),
    AIRedPacket: own('AI红包'),
  },
  'pages/earningsList': {
    EarningsList: own(),
  },
  'pages/goodsSharePage': {
    GoodsSharePage: null,
  },
  'pages/group': {
    FaceToFaceGroupPage: own('面对面建群'),
    GroupUsersPage: own(),
    GroupSettings: own(),
    GroupMainPage: own('群广场'),
    GroupRoleSettings: own(),
    GroupAdmins: own(),
    GroupMemberList: own('选择群成员'),
    GroupAuditRequests: own(),
    GroupSquarePage: own('群广场'),
    GroupCreatePickup: '创建搭群',
    GroupAdvancedSearchPage: own('高级搜索'),
    GroupDetailPage: own('群详情'),
    GroupProfile: own('群名片'),
  },
  'pages/login': {
    LoginPage: '',
    webview: '',
  },
  'pages/me': {
    MePage: own('我的'),
    UserInfo: own('个人资料'),
    EditDisplayName: own(),
    AvatarUpload: own(),
    VeyraId: own(),
    QRCode: own(),
    EditSignature: own(),
    EditSchool: own(),
    EditAddress: own(),
    MorePeople: own(),
    Feedback: own(),
    FeedbackRecords: own(),
    FeedbackReply: own(),
    AvatarDecorationPage: own('头像装饰'),
  },
  'pages/misc': {
    WebViewPage: '页面加载中...',
    PreviewVideoPage: '视频预览',
    ApiTestPage: 'API测试',
    WebPage: own(),
    StringPage: own(),
  },
  'pages/moments': {
    Moments: own('动态'),
    CreateMoments: own(),
    SelfMoments: own(),
    MomentsDetail: own(),
    ChangeCover: own(),
    MomentNotices: own('动态通知'),
  },
  'pages/nearby': {
    NearbyGroup: own('附近的群'),
    NearbyPerple: own('附近的人'),
  },
  'pages/news': {
    NewsPage: '资讯',
    NewsDetail: '资讯详情',
  },
  'pages/pick': {
    PickUserPage: own(),
    PickSingleUserPage: '选择联系人',
  },
  'pages/radar': {
    radar: own('雷达搜索'),
  },
  'pages/search': {
    SearchPortalPage: '搜索',
    SearchConversationMessagePage: '会话消息搜索',
  },
  'pages/settings': {
    Settings: '设置',
    AccountSecurity: '账号与安全',
    YouthMode: '青少年模式',
    AboutUs: own(),
    NotificationSettings: own(),
    PrivacySettings: own(),
    PersonalInfoPermissions: own(),
    PersonalInfoCollection: own(),
    ThirdPartySharing: own(),
    RecommendSettings: own(),
    CancelAccount: own(),
    ModifyPassword: '修改密码',
  },
  'pages/sight': {
    SightPage: '视界',
    SightDetail: own('视界'),
    SightsDetail: own('视界'),
  },
  'pages/square': {
    SquarePage: own(),
  },
  'pages/test': {
    ShareTestPage: own('分享功能测试'),
    NativePluginTest: own('原生插件测试'),
    testPage: '测试页面',
    SplashTest: '开屏页测试',
  },
  'pages/user': {
    FriendsGrouping: '好友分组',
    Comment: own('点评'),
    CommentDetail: own('点评详情'),
    FriendDetailPage: own('好友详情'),
  },
  'pages/voip': {
    Single: own('单人音视频通话'),
    Multi: own('多人音视频通话'),
  },
  'pages/voip/conference': {
    ConferencePortalPage: '会议',
    JoinConferencePage: ' 加入会议',
    CreateConferencePage: '发起会议',
    OrderConferencePage: '预定会议',
    ConferenceInfoPage: '会议详情',
    ConferencePage: own('音视频会议'),
    ConferenceManagePage: '会议管理',
  },
  'pages/wallet': {
    WalletOpening: '',
    WalletHome: '钱包',
    balance: own('余额'),
    bankCard: '银行卡',
    balanceRecord: '余额明细',
    WalletRecharge: '充值',
    WalletWithdraw: own('提现'),
    AccountSettings: own('账号设置'),
    WithdrawRecords: own('提现明细'),
    addBankCard: own('添加银行卡'),
    bankCardDetail: own('银行卡详情'),
  },
  'pages/workspace': {
    WorkspacePage: ' 工作台',
    WorkspaceWebViewPage: '页面加载中...',
  },
}

/** Glyphs stand for icons, see the title bar. */
const buttons: Record<string, TitleButton[]> = {
  'pages/conversationList/ConversationListPage': [{ text: '\ue657' }, { text: '\ue604' }],
  'pages/contact/ChannelListPage': [{ text: '\ue657' }],
  'pages/contact/ContactListPage': [{ text: '\ue657' }, { text: '\ue604' }],
  'pages/contact/NewFriendListPage': [{ text: '\ue611' }],
  'pages/contact/GroupListPage': [{ text: '\ue679', redDot: false }],
  'pages/pick/PickSingleUserPage': [{ text: '多选' }],
}

const tab = (pagePath: string, text: string, icon: string): Tab => ({
  pagePath,
  text,
  iconPath: `/static/image/homeTab/${icon}.png`,
  selectedIconPath: `/static/image/homeTab/${icon}Active.png`,
})

export const tabs: Tab[] = [
  tab('pages/bar/BarMainPage', '兴趣群组', 'group'),
  tab('pages/chat/index', '聊天', 'chat'),
  tab('pages/activity/ActivityListPage', '活动', 'event'),
  tab('pages/moments/Moments', '动态', 'dynamic'),
  tab('pages/me/MePage', '我的', 'user'),
]

export const routes: Route[] = Object.entries(pages).flatMap(([folder, files]) =>
  Object.entries(files).flatMap(([file, look]) => {
    if (look === null) return []
    const path = `${folder}/${file}`
    const place = tabs.findIndex(({ pagePath }) => pagePath === path)
    return {
      path,
      tab: place < 0 ? undefined : place,
      buttons: buttons[path],
      ...(typeof look === 'string' ? { title: look } : look),
    }
  }),
)
