/*
 * Serializes SQL statements with their values into one string and runs them from it later. add()
 * writes each statement as its SQL, its Repeated flag, the number of values and then the values,
 * each behind a Kind; parse() must read in just this order. Batches can be joined by appending
 * their bytes, since statements follow each other without any frame. apply() drops the overwritten
 * statements before it runs the others.
 */
#include "server/storage/WriteBatch.h"

#include <cstring>
#include <mutex>
#include <set>
#include <unordered_set>

namespace {

// Stored as one byte before each value, so a changed order would give batches already on disk
// another meaning.
enum class Kind : char { Nothing, Number, Text, Bytes };

template <class T>
void put(std::string& bytes, T value) {
  bytes.append(reinterpret_cast<const char*>(&value), sizeof value);
}

// The length takes four bytes in front of the text: "ab" becomes six bytes.
void putText(std::string& bytes, std::string_view text) {
  put(bytes, static_cast<uint32_t>(text.size()));
  bytes += text;
}

// Hands out views into the batch instead of copies, so the batch's string must outlive them and
// stay unchanged.
class Reader {
 public:
  explicit Reader(std::string_view bytes) : bytes_(bytes) {}
  bool atEnd() const { return bytes_.empty(); }
  const char* position() const { return bytes_.data(); }

  template <class T>
  T take() {
    T value;
    std::memcpy(&value, takeBytes(sizeof value).data(), sizeof value);
    return value;
  }
  std::string_view takeText() { return takeBytes(take<uint32_t>()); }

 private:
  std::string_view takeBytes(size_t size) {
    // Checked before anything is cut off, so a wrong length ends in an exception and not in a read
    // past the end.
    if (size > bytes_.size()) throw StorageError("a batch of writes is damaged");
    const std::string_view taken = bytes_.substr(0, size);
    bytes_.remove_prefix(size);
    return taken;
  }
  std::string_view bytes_;
};

// Storage caches prepared statements by the address of their SQL: one for each text, kept for good.
const char* literal(std::string_view sql) {
  static std::mutex mutex;
  static std::set<std::string, std::less<>> all;
  const std::lock_guard lock(mutex);
  const auto known = all.find(sql);
  // A std::set doesn't move its elements when others are added, so pointers given out earlier stay
  // valid.
  return (known == all.end() ? all.emplace(sql).first : known)->c_str();
}

}  // namespace

struct WriteBatch::Write {
  std::string_view sql;
  std::vector<Storage::Value> values{};
  // LastCounts: the serialized SQL and first value, by which repeated writes are recognised.
  std::string_view subject{};
};

void WriteBatch::add(const char* sql, Storage::Values values, Storage::Repeated repeated) {
  putText(bytes_, sql);
  put(bytes_, repeated);
  put(bytes_, static_cast<uint32_t>(values.size()));
  for (const Storage::Value& value : values) {
    if (const auto* number = std::get_if<int64_t>(&value)) {
      put(bytes_, Kind::Number);
      put(bytes_, *number);
    } else if (const auto* text = std::get_if<std::string_view>(&value)) {
      put(bytes_, Kind::Text);
      putText(bytes_, *text);
    } else if (const auto* data = std::get_if<Storage::Bytes>(&value)) {
      put(bytes_, Kind::Bytes);
      putText(bytes_, data->bytes);
    } else {
      put(bytes_, Kind::Nothing);
    }
  }
}

std::vector<WriteBatch::Write> WriteBatch::parse() const {
  std::vector<Write> writes;
  for (Reader reader(bytes_); !reader.atEnd();) {
    const char* begin = reader.position();
    Write write{.sql = reader.takeText()};
    const auto repeated = reader.take<Storage::Repeated>();
    const auto count = reader.take<uint32_t>();
    for (uint32_t i = 0; i < count; ++i) {
      const auto kind = reader.take<Kind>();
      if (kind == Kind::Number)
        write.values.emplace_back(reader.take<int64_t>());
      else if (kind == Kind::Text)
        write.values.emplace_back(reader.takeText());
      else if (kind == Kind::Bytes)
        write.values.emplace_back(Storage::Bytes{reader.takeText()});
      else
        write.values.emplace_back(nullptr);
      if (i == 0 && repeated == Storage::Repeated::LastCounts) {
        // The view runs from the statement's length field to the end of its first value.
        // Statements without values keep an empty subject, and apply() never drops them.
        write.subject = {begin, static_cast<size_t>(reader.position() - begin)};
      }
    }
    writes.push_back(std::move(write));
  }
  return writes;
}

void WriteBatch::apply(Storage& database) const {
  std::vector<Write> writes = parse();
  std::unordered_set<std::string_view> seen;
  // Goes backwards, so the first write met for a subject is the last one made. Of three LastCounts
  // writes with the same SQL and first value, the third is kept and the other two get an empty
  // sql, which the loop below skips.
  for (auto write = writes.rbegin(); write != writes.rend(); ++write) {
    if (write->subject.empty()) continue;
    if (!seen.emplace(write->subject).second) write->sql = {};
  }
  for (const Write& write : writes) {
    if (!write.sql.empty()) database.write(literal(write.sql), write.values);
  }
}
