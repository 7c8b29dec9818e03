#include "rules/talk/Review.h"

#include <algorithm>

#include "rules/TankModel.h"
#include "server/DistrictRow.h"
#include "server/talk/Chat.h"

namespace {

constexpr int64_t shown = 50;
constexpr size_t highlighted = 3;  // the most liked reviews stand above the others
constexpr int reviewsADay = 20;
// Of those who share an address, within the period of the rate limits: so they neither push out
// what others say of a tank, nor lift their own review above it.
constexpr int reviewsPerAddress = 5, likesPerAddress = 5;

struct Reviewer {
  static constexpr const char* section = "_reviewer";
  DailyCount written;
  void fields(auto& f) { f("written", written); }
};

TankId tankIn(const Request& request) {
  const auto tank = request.arg<TankId>("tank");
  if (!request.tables().of<TankModel>().find(tank)) throw Refused{notUnderstood};
  return tank;
}

Outcome limitNeighbours(Request& request, const char* what, int64_t of, int most) {
  const std::string key = what + std::to_string(of);
  if (!request.rateLimits().allows(key, request.origin(), most, request.now())) return tooOften;
  request.rateLimits().add(key, request.origin(), request.now());
  return done;
}

void answerWith(Request& request, TankId tank) {
  std::vector<Review> reviews;
  const auto take = [&](const Storage::Row& row, bool good) {
    const int64_t id = row.integer(0);
    if (std::ranges::find(reviews, id, &Review::id) != reviews.end()) return;
    reviews.push_back({.id = id,
                       .player = PlayerId{row.integer(1)},
                       .name = row.text(2),
                       .district = districtName(request.tables(), row.integer(3)),
                       .text = row.text(4),
                       .time = row.integer(5),
                       .likes = row.integer(6),
                       .liked = row.integer(7) != 0,
                       .good = good});
  };
  const auto tankNumber = static_cast<int64_t>(tank);
  const auto reader = static_cast<int64_t>(request.playerId());
  request.storage().read(
      "SELECT r.id, r.player, p.name, p.district, r.text, r.time, r.likes, "
      "EXISTS (SELECT 1 FROM review_like l WHERE l.review = r.id AND l.player = ?2) "
      "FROM review r JOIN player p ON p.id = r.player WHERE r.tank = ?1 AND r.likes > 0 "
      "ORDER BY r.likes DESC, r.id LIMIT ?3",
      {tankNumber, reader, int64_t{highlighted}}, [&](auto& row) { take(row, true); });
  request.storage().read(
      "SELECT r.id, r.player, p.name, p.district, r.text, r.time, r.likes, "
      "EXISTS (SELECT 1 FROM review_like l WHERE l.review = r.id AND l.player = ?2) "
      "FROM review r JOIN player p ON p.id = r.player WHERE r.tank = ?1 "
      "ORDER BY r.time DESC, r.id DESC LIMIT ?3",
      {tankNumber, reader, shown}, [&](auto& row) { take(row, false); });
  request.answer("reviews", reviews);
}

Outcome list(Request& request) {
  answerWith(request, tankIn(request));
  return done;
}

Outcome writeReview(Request& request) {
  const TankId tank = tankIn(request);
  const std::string text = plainText(request.arg<std::string>("text"));
  if (const Outcome no = whyNotSay(text, longestReview)) return no;
  auto& written = request.player().edit<Reviewer>().written;
  if (written.today(request.now()) >= reviewsADay) return reviewedTooOften;
  const auto number = static_cast<int64_t>(tank);
  if (const Outcome no = limitNeighbours(request, "reviews of ", number, reviewsPerAddress)) {
    return no;
  }
  written.add(request.now());
  const auto writer = static_cast<int64_t>(request.playerId());
  // The likes belonged to the former text.
  request.storage().write(
      "DELETE FROM review_like WHERE review IN (SELECT id FROM review WHERE tank = ? AND player = "
      "?)",
      {number, writer});
  request.storage().write("DELETE FROM review WHERE tank = ? AND player = ?", {number, writer});
  request.storage().write("INSERT INTO review (tank, player, text, time) VALUES (?, ?, ?, ?)",
                          {number, writer, text, request.now()});
  answerWith(request, tank);
  return done;
}

Outcome like(Request& request) {
  const auto id = request.arg<int64_t>("review");
  const auto reader = static_cast<int64_t>(request.playerId());
  const auto writer = request.storage().find("SELECT player FROM review WHERE id = ?", {id});
  if (!writer) return reviewGone;
  if (*writer == reader) return ownReview;
  if (request.storage().find("SELECT 1 FROM review_like WHERE review = ? AND player = ?",
                             {id, reader})) {
    return reviewLiked;
  }
  if (const Outcome no = limitNeighbours(request, "likes of ", id, likesPerAddress)) return no;
  request.storage().write("INSERT INTO review_like VALUES (?, ?)", {id, reader});
  request.storage().write("UPDATE review SET likes = likes + 1 WHERE id = ?", {id});
  return done;
}

const Feature reviews{{"review.list", list}, {"review.write", writeReview}, {"review.like", like}};

}  // namespace
