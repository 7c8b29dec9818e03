#include "rules/data/Fields.h"

#include <charconv>

namespace {

template <class T>
void appendDigits(std::string& out, T value) {
  char digits[32];
  out.append(digits, std::to_chars(digits, digits + sizeof digits, value).ptr);
}

}  // namespace

std::string& Fields::ObjectText::at(std::string_view field) {
  out_ += empty_ ? '{' : ',';
  empty_ = false;
  appendQuoted(out_, field);
  out_ += ':';
  return out_;
}

bool Fields::ObjectText::end() {
  if (!empty_) out_ += '}';
  return !empty_;
}

void Fields::appendWhole(std::string& out, int64_t value) {
  appendDigits(out, value);
}
void Fields::appendWhole(std::string& out, uint64_t value) {
  appendDigits(out, value);
}

int64_t Fields::keyNumber(const std::string& name) {
  int64_t number = 0;
  const char* end = name.data() + name.size();
  const auto result = std::from_chars(name.data(), end, number);
  if (result.ec != std::errc{} || result.ptr != end) throw JsonError("a key is no number");
  return number;
}
