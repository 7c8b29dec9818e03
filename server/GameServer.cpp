#include "server/GameServer.h"

#include <algorithm>
#include <iostream>

#include "server/Password.h"
#include "server/Request.h"

namespace {

constexpr Time sessionLife = days(7);

std::string refused(int64_t id, Refusal refusal) {
  return "{\"id\":" + std::to_string(id) + ",\"code\":" + std::to_string(static_cast<int>(refusal)) +
         '}';
}

}  // namespace

GameServer::GameServer(const Tables& tables, Settings settings)
    : tables_(tables),
      settings_(std::move(settings)),
      storage_(settings_.storage, settings_.durability),
      seeds_(settings_.seed) {
  storage_.write("DELETE FROM session WHERE used < ?", {settings_.clock() - sessionLife});
  storage_.commit();
}

GameServer::Line::Line(GameServer& server, std::string address, Send send)
    : server_(server), address_(std::move(address)), send_(std::move(send)) {
  server_.lines_.push_back(this);
}

GameServer::Line::~Line() { std::erase(server_.lines_, this); }

void GameServer::Line::receive(std::string_view text) {
  int64_t id = 0;
  std::string answer;
  try {
    const Json message = Json::parse(text);
    id = message["id"].integer();
    answer = server_.answer(*this, id, message);
  } catch (const JsonError&) {
    answer = refused(id, notUnderstood);
  }
  send_(answer);
  server_.sendPushes();
}

std::string GameServer::answer(Line& line, int64_t id, const Json& message) {
  const auto undo = [&](Refusal refusal) {
    states_.revert();
    storage_.rollback();
    pushes_.clear();
    return refused(id, refusal);
  };
  try {
    const std::string& request = message["do"].text();
    if (request == "session.open") return openSession(line, id, message);
    const Session& session = line.session_;
    if (session.key.empty()) return refused(id, loginRejected);
    if (id == session.lastRequest) return session.lastAnswer;
    if (id < session.lastRequest) return refused(id, outOfDate);
    return handle(line, id, message);
  } catch (const Refused& no) {
    return undo(no.refusal);
  } catch (const JsonError&) {
    return undo(notUnderstood);
  } catch (const StorageError&) {
    undo(serverFault);
    throw;
  } catch (const std::exception& fault) {
    std::cerr << "Fault in " << message["do"].text() << ": " << fault.what() << '\n';
    return undo(serverFault);
  }
}

// The client makes up the session's key, and opens the same one again after a lost connection.
std::string GameServer::openSession(Line& line, int64_t id, const Json& message) {
  const std::string& key = message["key"].text();
  if (key.size() < 32 || key.size() > 128) return refused(id, notUnderstood);
  Session session{.key = hashToken(key)};
  storage_.read(
      "SELECT session.account, player, request, answer, ifnull(player.district, 0) FROM session "
      "LEFT JOIN player ON player.id = player WHERE key = ?",
      {session.key}, [&](auto& row) {
        session.account = row.integer(0);
        session.player = PlayerId{row.integer(1)};
        session.lastRequest = row.integer(2);
        session.lastAnswer = row.text(3);
        session.district = static_cast<int>(row.integer(4));
      });
  for (Line* other : lines_) {
    if (other->session_.key == session.key) other->session_ = {};
  }
  line.session_ = std::move(session);
  std::string answer = refused(id, Refusal{});
  answer.insert(answer.size() - 1, ",\"known\":" + std::string(line.session_.account ? "true" : "false"));
  return answer;
}

std::string GameServer::handle(Line& line, int64_t id, const Json& message) {
  const auto handler = Feature::find(message["do"].text());
  if (!handler) return refused(id, notUnderstood);
  Request request(*this, line, message);
  if (const Outcome no = handler(request)) throw Refused{*no};

  if (!request.awards_.empty()) request.answer("awards", request.awards_);
  const auto changes = states_.store();
  Session& session = request.session_;
  for (const auto& [player, patches] : changes) {
    if (player != session.player) {
      pushes_.push_back({player, 0, "{\"do\":\"changes\",\"content\":" + patches + '}'});
    } else if (!request.entered_) {
      request.answerField("changes") += patches;
    }
  }
  if (request.entered_) request.answerField("state") += states_.whole(session.player);

  std::string answer = "{\"id\":" + std::to_string(id) +
                       ",\"code\":0,\"time\":" + std::to_string(request.now()) + request.answer_ +
                       '}';
  if (storage_.writing()) {
    session.lastRequest = id;
    session.lastAnswer = answer;
    storage_.write("INSERT OR REPLACE INTO session VALUES (?, ?, ?, ?, ?, ?)",
                   {session.key, session.account, static_cast<int64_t>(session.player), id, answer,
                    request.now()});
    storage_.commit();
  }
  states_.keep();
  line.session_ = std::move(session);

  if (request.entered_) {
    for (Line* other : lines_) {
      if (other == &line || other->session_.player != line.session_.player) continue;
      other->session_ = {.key = other->session_.key};
      other->send_("{\"do\":\"session.replaced\"}");
    }
  }
  return answer;
}

void GameServer::sendPushes() {
  for (const auto& push : std::exchange(pushes_, {})) {
    for (const Line* line : lines_) {
      const Session& session = line->session_;
      const bool meant = push.to == PlayerId{} ? session.district == push.district
                                               : session.player == push.to;
      if (meant && session.player != PlayerId{}) line->send_(push.text);
    }
  }
}
