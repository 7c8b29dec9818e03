#include "server/Names.h"

#include "rules/Name.h"
#include "rules/talk/HeadquartersMail.h"
#include "server/Request.h"

namespace {

std::string_view tableOf(Named kind) {
  return kind == Named::Player ? "player" : "legion";
}

}  // namespace

bool isNameFree(Request& request, Named kind, const std::string& name) {
  const std::string look = lookOf(name);
  const auto writes = [sound = soundOf(name)](const HeadquartersMail& mail) {
    return soundOf(mail.sender) == sound;
  };
  return std::ranges::none_of(request.tables().of<HeadquartersMail>(), writes) &&
         !request.storage().find("SELECT 1 FROM look WHERE kind = ? AND district = ? AND look = ?",
                                 {tableOf(kind), int64_t{request.districtNumber()}, look});
}

void takeName(Storage& storage, Named kind, int district, const std::string& name) {
  storage.write("INSERT INTO look VALUES (?, ?, ?) ON CONFLICT DO NOTHING",
                {tableOf(kind), int64_t{district}, lookOf(name)});
}

void giveUpName(Storage& storage, Named kind, int district, const std::string& name) {
  storage.write("DELETE FROM look WHERE kind = ? AND district = ? AND look = ?",
                {tableOf(kind), int64_t{district}, lookOf(name)});
}
