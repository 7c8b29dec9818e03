/*
 * Looks up texts by number in three tables and fills their placeholders. Client texts take numbers
 * for "%d", while result messages and mails take strings for "%s". A result code or mail without a
 * row is no error here: the first gives a general failure message, the second an empty text.
 */
#include "rules/Texts.h"

#include "rules/Shortage.h"
#include "rules/data/Tables.h"

namespace {

struct ClientText {
  static constexpr const char* table = "client_text";
  int id;
  std::string text;
  static ClientText read(const Record& r) { return {r.id(), r.text("cn")}; }
};

struct ResultMessage {
  static constexpr const char* table = "langpack";
  int id;
  std::string text;
  static ResultMessage read(const Record& r) { return {r.id(), r.text("langmsg")}; }
};

struct MailText {
  static constexpr const char* table = "langmail";
  int id;
  std::string text;
  int title;  // of a body
  static MailText read(const Record& r) { return {r.id(), r.text("langmsg"), r.integer("title")}; }
};

// Replaces each placeholder by the next value; those without one vanish.
std::string fill(const std::string& text, std::string_view placeholder,
                 const std::vector<std::string>& values) {
  std::string filled;
  size_t from = 0, next = 0;
  // The search goes on in the template behind the placeholder, so a value that contains one itself
  // isn't filled again. "%d/%d" with 3 and 5 gives "3/5", with 3 alone "3/".
  for (size_t at; (at = text.find(placeholder, from)) != text.npos;
       from = at + placeholder.size()) {
    filled.append(text, from, at - from);
    if (next < values.size()) filled += values[next++];
  }
  return filled.append(text, from);
}

}  // namespace

std::string clientText(const Tables& tables, int id, std::initializer_list<int64_t> numbers) {
  std::vector<std::string> values;
  for (const int64_t number : numbers) values.push_back(std::to_string(number));
  return fill(tables.of<ClientText>().at(id).text, "%d", values);
}

std::string resultMessage(const Tables& tables, Refusal code, const std::string& thing) {
  // A shortage carries the missing thing's id above the message number: 1232005 is thing 123 with
  // message 2005. The fallback below shows the whole code, so the id isn't lost.
  const auto* message = tables.of<ResultMessage>().find(static_cast<int>(withoutThing(code)));
  return message ? fill(message->text, "%s", {thing})
                 : "操作失败（" + std::to_string(static_cast<int>(code)) + "）";
}

std::string mailText(const Tables& tables, int code, const std::vector<std::string>& parameters) {
  const auto* mail = tables.of<MailText>().find(code);
  return mail ? fill(mail->text, "%s", parameters) : "";
}

std::string mailTitle(const Tables& tables, int body, const std::vector<std::string>& parameters) {
  const auto* mail = tables.of<MailText>().find(body);
  // A title is a row of the same table, named by its body's row. It is filled from the first
  // parameter again, so both texts share the list's beginning.
  return mail ? mailText(tables, mail->title, parameters) : "";
}
