/*
 * Names the older screens by constants whose text does three jobs: it is the key under which
 * UIManager keeps the module class, the mark by which shown screens are found again, and the
 * symbol from which the skin is made. So the letters have to match the packs exactly, capitals and
 * odd spellings included, and two constants with one text would be one screen. A plain name is
 * looked up among the symbols at hand; only one with "::" makes UIManager load a pack by itself.
 */
#pragma once

// The ids of the older screens.
//
// An id names the screen's skin, a symbol of the packs that everybody can use. One with "::" in it names a
// pack of its own and the symbol in there; that pack is loaded when it is first asked for.
//
// Which class shows a screen is said by its feature, see UIManager::addUIModule(). Where it stands on the
// stage: ScreenCtrl.cpp. Which pack holds the skin of a feature that is not loaded from the start:
// ModuleLoader.cpp.

#include <string_view>

namespace velora {

// Holds nothing but compile-time constants, so they can be used while other globals are still
// being set up, as by an OlderScreen that registers a class. A new screen takes a constant here
// and a class registered for it; without the class UIManager::build() refuses the id, even when
// the skin is there.
struct UIDefines {
  // Of the first pack
  static constexpr std::string_view UIID_LOGIN = "res/mui/login::club_denglu";  // never shown
  // UIManager::skinOf() cuts this at "::" into the pack res/mui/login, loaded as
  // res/mui/login.pack, and the symbol club_loading. build() names the skin by the symbol alone,
  // so it is called the same as that of UIID_UI_LOADING; the ids still differ, and getUI() keeps
  // the two apart.
  static constexpr std::string_view UIID_LOADING = "res/mui/login::club_loading";
  // The first showUI() starts the load and answers none unless the pack is there at once, so
  // callers have to check the answer before they call setTips().
  static constexpr std::string_view UIID_PENDING = "res/mui/login::wnd_tips_save";
  // Shares its pack with the ids above; packs are kept by path, so one load serves them all.
  static constexpr std::string_view UIID_TIPS = "res/mui/login::club_toolTip";

  // Boxes
  static constexpr std::string_view UIID_MBTOP_BG = "black_50";
  // UIMBTop::show() compares with this id to tell the notice with its one button from the boxes
  // that also have btn_quxiao.
  static constexpr std::string_view UIID_MBTOP_OK = "wnd_tips";
  // This text goes on from that of UIID_MBTOP_OK, and UIID_MONEY_YESNO from this one. Ids are
  // compared whole, so they stay apart; a search by prefix would mix them up.
  static constexpr std::string_view UIID_MBTOP_YESNO = "wnd_tips2";
  // The only id for which UIMBTop::setMoneyGold() switches between pic_chaopiao and pic_jinbi, so
  // this skin needs both.
  static constexpr std::string_view UIID_MONEY_YESNO = "wnd_tips2daijinbi";
  // Shown by UIMBTop as well, but setMoneyGold() changes only label_jian here: bMoney has no
  // effect on this box.
  static constexpr std::string_view UIID_MONEY_YESNO_VIP = "wnd_dunmar";
  static constexpr std::string_view UIID_GFIT_TIP = "club_libaotishi";
  // UIManager's constructor registers UIMsgBoxOption for this one, so no feature has to.
  static constexpr std::string_view UIID_MSG_BOX_OPTION = "wnd_guyongtishi";

  // Guests
  static constexpr std::string_view UIID_NEW_NPC_UNLOCK = "club_jiesuoxinkeren";

  // The game itself
  static constexpr std::string_view UIID_UI_LOADING = "club_loading";
  // Has no "::", like all ids but those of the first pack. For these isUILoaded() answers false
  // until a pack with the symbol is there, but loads none, and listenUiLoad() then drops its
  // callback with a trace instead of waiting.
  static constexpr std::string_view UIID_ANTI_ADDICT = "club_fangchengmi";

  // Building and private rooms
  static constexpr std::string_view UIID_BUILD_COMFORT = "club_shushidu";
  static constexpr std::string_view UIID_MOVE_TIP = "wnd_banjiatips";
  static constexpr std::string_view UIID_MOVE_INCREASE = "wnd_jiangli";
  static constexpr std::string_view UIID_SROOM_CALLACTOR = "club_baofang";
  static constexpr std::string_view UIID_SROOM_INFO = "club_baofangxinxi";
  static constexpr std::string_view UIID_SROOM_CHOOSE = "club_xuanzhebaofang";

  // Drinks
  static constexpr std::string_view UIID_WINE_MIXED = "club_tiaojiu";
  static constexpr std::string_view UIID_WINE_STOCK_UP = "wnd_kucunshengji";
  static constexpr std::string_view UIID_WINE_MIXGLASS_UP = "club_zengjiatiaojiupin";
  static constexpr std::string_view UIID_WINE_LEVEL_UP = "club_shengjijiushuicailiao";
  static constexpr std::string_view UIID_UIWINEIPS = "club_jiushuishengji";
  static constexpr std::string_view UIID_UISPECIALWINE = "club_jiesuojiuchao";
  static constexpr std::string_view UIID_MIXER_LUCKY = "club_jiubaohaoying";
  static constexpr std::string_view UIID_MIXER_PRIZE = "wnd_gifttips";
  static constexpr std::string_view UIID_MIXER_LUCKY_RULE = "club_huodongguize";

  // Tasks and first steps
  static constexpr std::string_view UIID_NEWBIE_TIPS_S = "pic_fangxing";
  // The digits in these texts give no size or order to count on: M has none, L has 2, ITEM 3 and
  // ISO 4. Use the constants rather than building a text from a number.
  static constexpr std::string_view UIID_NEWBIE_TIPS_M = "pic_changfangxing";
  static constexpr std::string_view UIID_NEWBIE_TIPS_L = "pic_changfangxing2";
  static constexpr std::string_view UIID_NEWBIE_TIPS_CIRCLE = "pic_yuanxingtiaojiu";
  static constexpr std::string_view UIID_NEWBIE_TIPS_SCIRCLE = "pic_yuanxingkucun";
  static constexpr std::string_view UIID_NEWBIE_TIPS_ITEM = "pic_changfangxing3";
  static constexpr std::string_view UIID_NEWBIE_TIPS_ISO = "pic_changfangxing4";
  static constexpr std::string_view UIID_TASK_FINISH = "club_renwujiangli";
  // Easily mixed up with UIID_TASK: this one has the plain text club_renwu, while UIID_TASK is
  // club_renwu_old and stands among the ids without a screen.
  static constexpr std::string_view UIID_TASK_NEW = "club_renwu";
  static constexpr std::string_view UIID_TOOLBAR_GIFT = "club_kongtongsongli";

  // Friends
  static constexpr std::string_view UIID_VISIT_FRIEND = "wnd_fangwenhaoyou";
  static constexpr std::string_view UIID_CLOSEFRIENDS_APPLY = "club_haoyoushenqin";
  static constexpr std::string_view UIID_CLOSEFRIEND_HOME = "club_main_top2qinmi";

  // Messages and gifts
  static constexpr std::string_view UIID_MSG_GIFT = "club_gift";
  static constexpr std::string_view UIID_MESSAGE = "xw_liuyan";
  static constexpr std::string_view UIID_GIFT_ALL = "club_yijianchulijiesuan";

  // Shop and bag
  static constexpr std::string_view UIID_BAG = "CLUB_wodewupin";
  static constexpr std::string_view UIID_ONBUY = "club_goumaijiemian";
  static constexpr std::string_view UIID_EXCHANGE = "club_duihuan";
  // Differs from UIID_EXCHANGE only in the front part of the text, tips_ for club_, which is
  // enough to make it a separate screen that is shown and hidden by itself.
  static constexpr std::string_view UIID_EXCHANGE_TIP = "tips_duihuan";
  static constexpr std::string_view UIID_NEW_CUP_UNLOCK = "club_jiangbeitishi";

  // Vampires
  static constexpr std::string_view UIID_VWAR_TIMER = "wnd_daojishi";
  static constexpr std::string_view UIID_VAMPIREINFO = "club_xixueguixinxi";
  static constexpr std::string_view UIID_VWAR_PRIZE = "club_tiaozhenxixuegui";
  static constexpr std::string_view UIID_VAMPIREEXP = "club_xixueguishenji";
  static constexpr std::string_view UIID_FRIEND_SPY_BTN = "club_jiandiexixuegui";
  // Has the same ending as UIID_FRIEND_SPY_BTN but names another skin: wnd_ here, club_ there.
  // hideUI() with one leaves the other up.
  static constexpr std::string_view UIID_SPY_INFO = "wnd_jiandiexixuegui";
  static constexpr std::string_view UIID_SPY_MSGBOX = "club_chumotishi";
  // The 1 belongs to the symbol and counts nothing: screens that stack all have the same id.
  static constexpr std::string_view UIID_SPY_MSG = "club_huishouxixuegui1";
  static constexpr std::string_view UIID_VAMPIRE_NEWTASK = "xw_tips";

  // Chat and shake
  static constexpr std::string_view UIID_SHAKE_CHAT = "club_liaotian";
  // Begins with the whole text of UIID_SHAKE_CHAT, as UIID_CHAT does too; to UIManager they are
  // three screens.
  static constexpr std::string_view UIID_CHAT_HISTORY = "club_liaotianjilu";
  static constexpr std::string_view UIID_SHAKE_ANIMATION = "club_yaoyiyaodonghua";
  static constexpr std::string_view UIID_SHAKE_RESULT = "club_nitevoyaoyiyao";

  // Party rooms
  static constexpr std::string_view UIID_CHAT = "club_liaotiankuang";
  static constexpr std::string_view UIID_PARTYTOP1 = "club_fangzhudiban";
  static constexpr std::string_view UIID_PARTY_HOT = "club_redu";
  static constexpr std::string_view UIID_PARTY_TOOL = "club_yinyuekaiguan";
  static constexpr std::string_view UIID_PARTY_ACTORRING = "list_shishipaidui";
  static constexpr std::string_view UIID_PARTY_INFO = "club_meilijifen";
  static constexpr std::string_view UIID_PARTY_RESULT = "club_paiduijieshu";
  static constexpr std::string_view UIID_LUCKY_LIGHT = "club_shengguang";
  static constexpr std::string_view UIID_VTABLE_BET = "club_shuliang";
  static constexpr std::string_view UIID_PARTY_RULE = "club_pinfenguizhe";
  static constexpr std::string_view UIID_PARTY_VIP_DETAILS = "club_veloratequan";
  static constexpr std::string_view UIID_HALLOWEEN_GAME_TIME = "club_topdaojishi";
  static constexpr std::string_view UIID_DICE_INFO = "club_suohaisaiziwanfa";
  static constexpr std::string_view UIID_PARTY_CREATE = "club_chuangjianpaidui";
  static constexpr std::string_view UIID_PARTY_CHARM_VIEW = "club_chenghao";
  // Capitals count, here in TOP_ as in CLUB_ of UIID_BAG: the same id in small letters would find
  // no class in UIManager.
  static constexpr std::string_view UIID_PARTY_ROOM_SELECT = "TOP_paiduifangjieanniu";
  static constexpr std::string_view UIID_PARTY_ROOM_HELP = "club_shuoming";
  static constexpr std::string_view UIID_DICE = "club_saiziyouxi";
  static constexpr std::string_view UIID_ACTIVE_DRINK = "club_mirelleqinghejiu";
  static constexpr std::string_view UIID_ACTIVE_STAR = "club_dianxingxing";
  static constexpr std::string_view UIID_HALLOWEEN_GAME = "club_nanguajiandie";
  static constexpr std::string_view UIID_PARTY_INVITE_FRIEND = "xw_haoyou";

  // Party hall
  static constexpr std::string_view UIID_PARTY = "club_paidui";
  static constexpr std::string_view UIID_PARTY_JOIN = "club_chanjiapaidui";
  static constexpr std::string_view UIID_QUICK_PARTY = "club_daiji";
  static constexpr std::string_view UIID_PARTY_PASSWORD = "club_mimashuru";
  static constexpr std::string_view UIID_SELECT_CITY = "club_chenshi";
  static constexpr std::string_view UIID_SELECT_PROV = "xw_province";

  // Activities
  static constexpr std::string_view UIID_ACT_ENTER = "group_youcehuodong";
  static constexpr std::string_view UIID_POEM = "club_yinshiji";
  static constexpr std::string_view UIID_MASQUERADE = "club_jiamianhuodong";
  static constexpr std::string_view UIID_MASKDRESS = "club_qunmoluanwu";
  static constexpr std::string_view UIID_HALLOWEEN_GIFT = "club_wanshenjielibao";
  // The text of UIID_HALLOWEEN_GIFT with _m added. UIManager sees no tie between the two, so each
  // needs a class of its own registration.
  static constexpr std::string_view UIID_HALLOWEEN_GIFT_M = "club_wanshenjielibao_m";
  static constexpr std::string_view UIID_HALLOWEEN_ACT = "club_wanshenjiadamaoxian";
  static constexpr std::string_view UIID_VERSION_NEWS = "xw_huodong";
  static constexpr std::string_view UIID_HALLOWEEN_FARM_GIFT = "club_nognchanglibao";

  // Membership and money
  static constexpr std::string_view UIID_UICHARGE = "club_youxibichongzhi";
  static constexpr std::string_view UIID_SALARY = "club_xinshoudenglujiangli";
  static constexpr std::string_view UIID_KXVIP_PROGRAM = "club_KXhuiyuan";
  static constexpr std::string_view UIID_LOTTO = "club_meirichoujiang";
  static constexpr std::string_view UIID_LOTTO_MONEY = "club_jiangjinliebiao";
  static constexpr std::string_view UIID_VIP_KX_VIP = "club_huiyuan";
  static constexpr std::string_view UIID_VIP = "club_vip";
  static constexpr std::string_view UIID_BUY_VIP = "club_kaitongvip";
  static constexpr std::string_view UIID_FINANCIAL = "club_licaijihua";

  // Profile
  static constexpr std::string_view UIID_PERSONAL_INFO = "club_gerenxinxi";

  // Garden
  static constexpr std::string_view UIID_GARDEN_INTRO = "btn_qinmihuayuan";

  // Without a screen: asked for only to see whether a pack is there, or never shown
  static constexpr std::string_view UIID_BUILD = "club_zhuangxiu";
  // To ask isUILoaded() no class has to be registered, as it looks at the skin alone. showUI()
  // needs both and answers none for an id without a class.
  static constexpr std::string_view UIID_BUILD_EDIT = "list_zhuangxiucaozuo";
  // Not among the four ids that UIManager's constructor gives to UIMBTop, though the text is so
  // near to that of UIID_MONEY_YESNO.
  static constexpr std::string_view UIID_MONEY_OK = "wnd_tips1daijinbi";
  static constexpr std::string_view UIID_VAMPIRE_WELCOME = "club_xixueguiguangling";
  static constexpr std::string_view UIID_TASK = "club_renwu_old";
  static constexpr std::string_view UIID_NEWBIE_GUIDE = "club_yindaojingling";
  static constexpr std::string_view UIID_MUSIC_DJ = "club_yinyuebofangqi";
  static constexpr std::string_view UIID_HIRE = "club_guyong";
  static constexpr std::string_view UIID_VAMPIRE_TABLE = "club_xixueguizhuanpan";
  static constexpr std::string_view UIID_VTABLE_BETINFO = "club_yazhuqingkuangjiemian";
  static constexpr std::string_view UIID_VTABLE_HISTORYINFO = "club_lishijilu";
  static constexpr std::string_view UIID_DRESSUP = "club_dabanjiemian";
  static constexpr std::string_view UIID_UIEXPANTIPS = "club_kuojiantishi";
  static constexpr std::string_view UIID_VERMO_VIP_PROGRAM = "club_vermohuodong";
  static constexpr std::string_view UIID_CALIX_VIP_PROGRAM = "club_calixkaitong";
  static constexpr std::string_view UIID_MOVE_SCENE = "club_banjia";
  static constexpr std::string_view UIID_VIP_VERMO_GIFT = "club_vermotequan";
  static constexpr std::string_view UIID_VIP_CALIX_GIFT = "club_calix";
  static constexpr std::string_view UIID_VIP_LUDEXA_GIFT = "club_ludexa";
  static constexpr std::string_view UIID_ADS = "club_gonggao";
  static constexpr std::string_view UIID_SHOW = "xw_xuanxiu";
  static constexpr std::string_view UIID_SHOW_INTRO = "xw_huodongjieshao";
  static constexpr std::string_view UIID_SHOW_VOTE = "xw_toupiao";
  static constexpr std::string_view UIID_OLYMPIC = "club_aoyunhuodong";
  static constexpr std::string_view UIID_CALL_FUN = "xw_fensituan";
  static constexpr std::string_view UIID_DAIRY_SIGN = "club_meiriqiandao";
  static constexpr std::string_view UIID_INVITE_FRIEND = "club_yaoqinghaoyou";
  static constexpr std::string_view UIID_MIDAUTUMN = "club_zhongqiu";
  static constexpr std::string_view UIID_NATIONALDAY = "club_guoqin";
};

}  // namespace velora
