/*
 * Reduces a name to a canonical form in which confusable letters become equal, and tests names
 * against words that only the game itself would use. A name is walked character by character:
 * Latin letters, digits and strokes go through a small switch, the others through a table of
 * groups in which each letter leads to the first of its group. What comes out of lookOf is meant
 * for comparison, not display, and soundOf builds on it by leaving out dashes. soundsOfficial
 * passes both its word lists and the name through soundOf, so that the two sides are compared in
 * the same form.
 */
#include "rules/Name.h"

#include <algorithm>
#include <cctype>
#include <initializer_list>
#include <set>
#include <unordered_map>
#include <utility>
#include <vector>

#include "rules/Characters.h"
#include "rules/TraditionalLetters.h"

namespace {

// Letters that differ by less than an eighth of their lines, if one of them is rare; ways to write
// the same letter; and common ones that readers mistake.
constexpr std::string_view groups =
    "丢丟 为為爲 乌鸟 乒乓 云雲 产產 享亨 人入 今令 任仼 会會 侣侶 侯候 俱倶 值値 免兔 内內 "
    "册冊 冒冐 军軍 决決 冷泠 净淨 凑湊 函凾 别別 刺剌 匡匤 单単 卤鹵 卩卪 卯卵 即卽 口囗 "
    "台臺 号號 吕呂 吞呑 吴吳呉 吻昒 告吿 呋呹 员員 呦眑 味昧昩 哗晔 哳晣 哺陠 唆晙 唏晞 "
    "唔晤 啉晽 喈階 喧暄 喻睮 嗔瞋 嗷隞 嘻暿 噎曀 噜嚕 噢隩 噼隦 嚅隭 嚯曤 嚼皭 囇曬 囚龱 "
    "回囘囬囙 团團 国國囯圀 圈圏 土士圡 堋焩 塌搨 增増 墩憞 墫壿 壽夀 夐敻 大太犬 天夭 夫夬 "
    "奸奷 妹妺 姬姫 威烕 嬎嬔 嬴赢羸蠃贏臝 季秊 将將 屆届屇 屏屛 峭帩 崇祟 崞蜳 嵋蝞 巅巔 "
    "己已巳 币帀 市巿 师帅帥 帔蚾 干千于 幻幼 廪廩 强強 录錄 彙彚 彝彞彜 往徃 徊恛 徒徙 "
    "德徳 怡恰 惕掦 惠恵 愉揄 愠慍 慢摱 慭憖 懒懶 戆戇 戊戌戍 战戰戦 户戶戸 扬杨 抑枊 投杸 "
    "抵扺 抹抺 拇栂 拔拨抜 括恬 挿揷 捐悁 换換 捿棲 掎裿 接椄 措棤 揆楑 揎愃 揪楸 搌榐 搛槏 "
    "摺槢 播憣 撮樶 擐檈 攘欀 攦欐 攫欔 敕敇 教敎 既旣 日曰 旰旴 是昰 晒哂唒 晚晩 晝畫 晰唽 "
    "晴睛 暇睱 暖暧 暗隌 暾噋 曛矄嚑 曜嚁 曨矓 曹曺 最朂 朏胐 朣膧 朦矇 未末 来來 東东 "
    "析折拆 枕抌 枷拁 查査 栗粟 栩挧 桐挏 桑桒 梅楳挴 梆挷 梯稊 棚掤 棣捸 棱掕 概摡 模慔 "
    "檐擔 步歩 毁毀 毋母 每毎 氩氬 氲氳 汨汩 汰汱 没沒 沫沬 治冶 涎涏 涑洓凁 清淸 温溫 满満 "
    "灏灝 炿烐 煅塅 煦喣 熙煕 燠墺擙 燮夑 爪瓜 狂狅 王玉玊 珏玨 瑗瑷 瑙堖 璩壉 甲申由甴曱甶 "
    "畲畬 癣癬 白臼 皓晧 皙晳 盱盰 真眞 眠呡 眩昡 眭晆 眺晀 睹暏 瞪膯 瞰噉 瞳曈噇 瞻曕噡 "
    "研硏 祓鿆 祺褀 禘褅 禚榚 禧鿋 秃禿 竞竟 笑笶 筋筯 策茦 筵筳 箧篋 籀籕 籁籟 系係繫 红紅 "
    "统統 维維 绿緑綠 肇肈 胃冑 胚肧 胜勝 腼胹 腽膃 膜瞙 舆輿 芋芉 苟荀茍 苣茞茝 茉苿 茶荼 "
    "荔茘 莛莚 莫茣 菒菓 萑雈 营營 蓰蓗 薰薫 藓蘚 藤蕂籐 藩籓 蘖蘗 虚虛 蟓嶑 蟠嶓 蠓幪 袄祅 "
    "裨禆 裰棳 裸祼 褚禇 褥搙 褫禠 说説說 豕豖 贝见 贞貞 走歨 蹼贌 辨辩辫 迂迀 运運 迥迵 "
    "邗邘 郎郞 酐酑 钢鋼 铁鐵鉄 银銀 长長 閏閠 门門 队隊 障瞕 青靑 静靜 面靣 顿頓 颓頽頹 "
    "题題 颛顓 颢顥 颥顬 颦顰 颧顴 风凤 飞飛 驘鸁 马馬 高髙 魉魎 鳋鰠 鳎鰨 鳐鰩 鳓鰳 鳙鱅 "
    "鳝鐥 鶇鶫 鹾鹺 麽麼 黄黃 黑黒 鼓鼔 龙龍竜";

// Finds the letter that stands for all that look like one.
class Groups {
 public:
  // Spaces part the groups. The keys and values are views into the given texts, not copies, so
  // these must live as long as the object.
  explicit Groups(std::initializer_list<std::string_view> lists) {
    for (std::string_view rest : lists) {
      for (std::string_view first; !rest.empty();) {
        const std::string_view before = rest;
        const bool isLetter = takeCharacter(rest) != ' ';
        const std::string_view letter = before.substr(0, before.size() - rest.size());
        if (isLetter && !first.empty()) join(first, letter);
        // A space clears the first letter, so the next letter starts a new group; otherwise the
        // first one stays.
        first = !isLetter ? "" : first.empty() ? letter : first;
      }
    }
  }
  // Follows the links until a letter has none. A letter that is in no group comes back unchanged,
  // as the caller's own view.
  std::string_view firstOf(std::string_view letter) const {
    for (auto next = firsts_.find(letter); next != firsts_.end(); next = firsts_.find(letter)) {
      letter = next->second;
    }
    return letter;
  }

 private:
  // Links the two ends of the chains rather than the letters, so groups that share a letter merge.
  // With groups "ab" and "cb", b leads to a, and a then to c.
  void join(std::string_view a, std::string_view b) {
    const std::string_view first = firstOf(a), other = firstOf(b);
    // A letter linked to itself would keep firstOf in an endless loop.
    if (first != other) firsts_[other] = first;
  }
  std::unordered_map<std::string_view, std::string_view> firsts_;
};

// Of Latin letters, digits and strokes.
std::string_view lookOf(char32_t letter) {
  switch (letter) {
    case 'i':
    case '1':
    case U'丨':
      return "l";
    case '0':
    case U'〇':
      return "o";
    case 'm':
      return "rn";
    case 'w':
      return "vv";
    case U'丅':
      return "t";
    case U'丫':
      return "y";
    case '-':
    case '_':
      return "一";
    default:
      return {};
  }
}

}  // namespace

bool isNameLetter(char32_t letter) {
  // The dot and 〇 lie outside the range of Chinese characters and need tests of their own.
  return (letter >= '0' && letter <= '9') || (letter >= 'A' && letter <= 'Z') ||
         (letter >= 'a' && letter <= 'z') || letter == '-' || letter == '_' || letter == U'·' ||
         letter == U'〇' || (letter >= 0x4e00 && letter <= 0x9fef);
}

std::string lookOf(std::string_view name) {
  static const Groups letters{groups, traditionalLetters};
  std::string look;
  while (!name.empty()) {
    const std::string_view before = name;
    char32_t letter = takeCharacter(name);
    if (isInvisible(letter) || isBlank(letter) || letter == U'·') continue;  // dots are overlooked
    // Full-width "A" is 0xff21 and becomes 0x41. This has to come before the change to lower case,
    // which then covers both widths.
    if (letter > 0xff00 && letter < 0xff5f) letter -= 0xff00 - ' ';  // as wide as a Chinese one
    if (letter >= 'A' && letter <= 'Z') letter += 'a' - 'A';
    if (const auto own = lookOf(letter); !own.empty()) {
      look += own;
    } else if (letter < 0x80) {
      look += static_cast<char>(letter);
    } else {
      // The bytes come from the name itself, which is right here because a letter changed above is
      // always below 0x80.
      look += letters.firstOf(before.substr(0, before.size() - name.size()));
    }
  }
  return look;
}

std::string soundOf(std::string_view name) {
  std::string sound;
  while (!name.empty()) {
    const std::string_view before = name;
    takeCharacter(name);
    const std::string look = lookOf(before.substr(0, before.size() - name.size()));
    // lookOf turns dashes and underscores into "一", so this one comparison drops them; dots and
    // blanks already have an empty look.
    if (look != "一") sound += look;
  }
  return sound;
}

bool soundsOfficial(std::string_view name) {
  static const auto words = [] {
    std::vector<std::string> words;
    for (const char* word :
         {"客服", "容服", "客伏", "客户服务", "充值中心", "官方", "官万", "司令部", "盟军司令",
          "盟军总司令", "系统", "管理员", "运营团队", "军团邮件"}) {
      words.push_back(soundOf(word));
    }
    return words;
  }();
  const std::string sound = soundOf(name);
  if (std::ranges::any_of(words, [&](auto& word) { return sound.find(word) != sound.npos; })) {
    return true;
  }
  // "GM" is a word of its own in "GM01", but not in "GMC".
  static const std::set<std::string> masters{soundOf("GM"), soundOf("admin")};
  std::string latin;
  while (!name.empty()) {
    const char32_t letter = takeCharacter(name);
    // Joining signs do not end a word: "G-M" is still read as "GM".
    if (letter == '-' || letter == '_' || letter == U'·') continue;
    // The first test also keeps isalpha within the values it is defined for.
    if (letter < 0x80 && std::isalpha(static_cast<int>(letter))) {
      latin += static_cast<char>(letter);
    } else if (masters.contains(soundOf(std::exchange(latin, {})))) {
      return true;
    }
  }
  // A word at the very end has no character after it that would have had it checked.
  return masters.contains(soundOf(latin));
}
