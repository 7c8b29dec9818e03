#include "server/Names.h"

#include <algorithm>
#include <sstream>

#include "rules/Name.h"
#include "rules/talk/HeadquartersMail.h"
#include "server/Request.h"

namespace {

std::string_view tableOf(Named kind) {
  return kind == Named::Player ? "player" : "legion";
}

// Who signs one of the game's mails, as "押运官 罗曼诺夫": the rank and the name.
struct MailSender {
  static constexpr const char* table = "langmail";
  int id = 0;
  std::vector<std::string> sounds;
  static MailSender read(const Record& record);
};

MailSender MailSender::read(const Record& record) {
  constexpr std::string_view from = "发件人：";
  MailSender sender{.id = record.id(), .sounds = {}};
  std::string text = record.text("langmsg");
  if (const size_t named = text.find(from); named != text.npos) {
    text = text.substr(named + from.size());
    text = text.substr(0, text.find('\n'));
  } else {  // below the letter, unless that is its last sentence
    const size_t last = text.rfind('\n');
    if (last == text.npos || text.ends_with("。") || text.ends_with("！")) return sender;
    text = text.substr(last + 1);
  }
  std::istringstream words(text);
  for (std::string word; words >> word;) sender.sounds.push_back(soundOf(word));
  return sender;
}

// Whether players would take a letter by this name for one of the game's.
bool isLikeSender(const Tables& tables, const std::string& name) {
  const std::string sound = soundOf(name);
  return std::ranges::any_of(tables.of<HeadquartersMail>(),
                             [&](const auto& mail) { return soundOf(mail.sender) == sound; }) ||
         std::ranges::any_of(tables.of<MailSender>(), [&](const MailSender& sender) {
           return std::ranges::any_of(sender.sounds, [&](const std::string& word) {
             return sound.find(word) != sound.npos;
           });
         });
}

}  // namespace

bool isNameFree(Request& request, Named kind, const std::string& name) {
  return !isLikeSender(request.tables(), name) &&
         !request.storage().find("SELECT 1 FROM look WHERE kind = ? AND district = ? AND look = ?",
                                 {tableOf(kind), int64_t{request.districtNumber()}, lookOf(name)});
}

void takeName(Storage& storage, Named kind, int district, const std::string& name) {
  storage.write("INSERT INTO look VALUES (?, ?, ?) ON CONFLICT DO NOTHING",
                {tableOf(kind), int64_t{district}, lookOf(name)});
}

void giveUpName(Storage& storage, Named kind, int district, const std::string& name) {
  storage.write("DELETE FROM look WHERE kind = ? AND district = ? AND look = ?",
                {tableOf(kind), int64_t{district}, lookOf(name)});
}
