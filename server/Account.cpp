#include "rules/Account.h"
#include "server/Password.h"
#include "server/Request.h"

namespace {

constexpr int64_t firstGuestNumber = 1000000000;
constexpr int accountsPerAddress = 300;  // per period of RateLimits
constexpr int namesPerAddress = 100;     // that are taken already
constexpr int loginsPerAccount = 10;

AccountInfo describe(Request& request) {
  AccountInfo info;
  request.storage().read(
      // Earlier versions noted districts where the account has no role.
      "SELECT name, bind_reward, coalesce("
      "(SELECT player.district FROM player WHERE player.account = account.id "
      "AND player.district = account.district), "
      "(SELECT max(player.district) FROM player WHERE player.account = account.id), district) "
      "FROM account WHERE id = ?",
      {request.session().account}, [&](auto& row) {
        info.name = row.text(0);
        info.rewarded = row.integer(1) != 0;
        info.district = static_cast<int>(row.integer(2));
      });
  if (info.name.empty()) info.guest = firstGuestNumber + request.session().account;
  return info;
}

// The client creates a random token, with which its device logs in from now on instead of a
// password. Only the token's hash is stored.
void logIn(Request& request, int64_t account) {
  const auto token = request.arg<std::string>("token");
  if (token.size() < 32) throw Refused{notUnderstood};
  auto& session = request.session();
  session = {.key = session.key, .account = account};
  // Its devices may come to several processes at once. Whoever writes to other sessions than their
  // own holds the account's row first: waiting for each other, both would stand still.
  request.storage().write("UPDATE account SET created = created WHERE id = ?", {account});
  request.storage().write(
      "INSERT INTO token VALUES (?, ?, ?) ON CONFLICT (hash) DO UPDATE SET "
      "account = excluded.account, created = excluded.created",
      {hashToken(token), account, request.now()});
  request.storage().write(
      "DELETE FROM token WHERE account = ?1 AND hash NOT IN (SELECT hash FROM token WHERE "
      "account = ?1 ORDER BY created DESC, hash LIMIT ?2)",
      {account, int64_t{loginsPerAccount}});
  request.storage().write(
      "DELETE FROM session WHERE account = ?1 AND key NOT IN (SELECT key FROM session WHERE "
      "account = ?1 ORDER BY used DESC, key LIMIT ?2)",
      {account, int64_t{loginsPerAccount}});
  request.storage().write(
      "INSERT INTO known_address VALUES (?, ?, ?) ON CONFLICT (account, address) DO UPDATE SET "
      "used = excluded.used",
      {account, request.origin().address, request.now()});
  request.storage().write(
      "DELETE FROM known_address WHERE account = ?1 AND address NOT IN (SELECT address FROM "
      "known_address WHERE account = ?1 ORDER BY used DESC, address LIMIT ?2)",
      {account, int64_t{loginsPerAccount}});
  request.answer("account", describe(request));
}

struct Found {
  int64_t account = 0;
  std::string hash;
};

// Whether the password opens the account. Wrong tries are counted.
Outcome check(Request& request, std::string name, const std::string& password, const Found& found) {
  for (char& letter : name) letter = static_cast<char>(std::tolower(letter));
  auto& tries = request.rateLimits();
  const bool isKnown =
      request.storage()
          .find("SELECT account FROM known_address WHERE account = ? AND address = ?",
                {found.account, request.origin().address})
          .has_value();
  if (!tries.allows(request.origin(), name, isKnown, request.now())) return tooManyTries;
  const auto matches = [password, hash = found.hash] {
    return matchesPassword(password, hash) ? "yes" : "no";
  };
  if (request.slowly(matches) == "yes") return done;
  tries.addFailed(request.origin(), name, request.now());
  return wrongPassword;
}

Found find(Request& request, const std::string& name) {
  Found found;
  request.storage().read("SELECT id, password FROM account WHERE name = ?", {name}, [&](auto& row) {
    found = {row.integer(0), row.text(1)};
  });
  return found;
}

Outcome login(Request& request) {
  const auto name = request.arg<std::string>("name");
  const auto password = request.arg<std::string>("password");
  if (whyNotAccount(name, password)) return wrongPassword;
  const Found found = find(request, name);
  if (const Outcome no = check(request, name, password, found)) return no;
  logIn(request, found.account);
  return done;
}

// Nobody learns quickly which names have an account.
Outcome whyNotName(Request& request, const std::string& name, const std::string& password) {
  if (const Outcome no = whyNotAccount(name, password)) return no;
  auto& tries = request.rateLimits();
  if (!tries.allows("taken name", request.origin(), namesPerAddress, request.now())) {
    return tooManyTries;
  }
  if (!find(request, name).account) return done;
  tries.add("taken name", request.origin(), request.now());
  return accountNameTaken;
}

Outcome whyNotCreate(Request& request) {
  const bool may = request.rateLimits().allows("new account", request.origin(), accountsPerAddress,
                                               request.now());
  return may ? done : Outcome{tooManyTries};
}

Outcome registerNamed(Request& request) {
  const auto name = request.arg<std::string>("name");
  const auto password = request.arg<std::string>("password");
  if (const Outcome no = whyNotName(request, name, password)) return no;
  if (const Outcome no = whyNotCreate(request)) return no;
  const std::string hash = request.slowly([=] { return hashPassword(password); });
  request.rateLimits().add("new account", request.origin(), request.now());
  logIn(request,
        request.storage().add("INSERT INTO account (name, password, created) VALUES (?, ?, ?)",
                              {name, hash, request.now()}));
  return done;
}

Outcome createGuest(Request& request) {
  if (const Outcome no = whyNotCreate(request)) return no;
  request.rateLimits().add("new account", request.origin(), request.now());
  logIn(request,
        request.storage().add("INSERT INTO account (created) VALUES (?)", {request.now()}));
  return done;
}

Outcome resume(Request& request) {
  const auto account = request.storage().find("SELECT account FROM token WHERE hash = ?",
                                              {hashToken(request.arg<std::string>("token"))});
  if (!account) return loginRejected;
  logIn(request, *account);
  return done;
}

Outcome forget(Request& request) {
  request.storage().write("DELETE FROM token WHERE hash = ?",
                          {hashToken(request.arg<std::string>("token"))});
  return done;
}

// Gives a guest account a name and a password.
Outcome bind(Request& request) {
  const int64_t account = request.session().account;
  if (!account) return loginRejected;
  const auto name = request.arg<std::string>("name");
  const auto password = request.arg<std::string>("password");
  if (!describe(request).name.empty()) return alreadyBound;
  if (const Outcome no = whyNotName(request, name, password)) return no;
  const std::string hash = request.slowly([=] { return hashPassword(password); });
  request.storage().write("UPDATE account SET name = ?, password = ? WHERE id = ? AND name IS NULL",
                          {name, hash, account});
  if (!request.storage().changed()) return alreadyBound;
  request.answer("account", describe(request));
  return done;
}

// The reward goes to the role in the district that the client shows. Earlier clients don't name it:
// theirs is where the account plays, or played last.
Outcome claimBindReward(Request& request) {
  const int64_t account = request.session().account;
  if (!account) return loginRejected;
  const AccountInfo info = describe(request);
  if (info.name.empty()) return notBound;
  if (info.rewarded) return rewardTaken;
  const int district = request.arg<int>("district", info.district);
  const auto role = request.storage().find(
      "SELECT id FROM player WHERE account = ? AND district = ?", {account, int64_t{district}});
  if (!role || !request.serves(district)) return noRole;
  request.storage().write("UPDATE account SET bind_reward = 1 WHERE id = ? AND bind_reward = 0",
                          {account});
  if (!request.storage().changed()) return rewardTaken;
  request.answer("awards", request.credit(PlayerId{*role}, bindReward()));
  request.answer("account", describe(request));
  return done;
}

const Feature accounts{
    {"account.login", login},
    {"account.register", registerNamed},
    {"account.create_guest", createGuest},
    {"account.resume", resume},
    {"account.forget", forget},
    {"account.bind", bind},
    {"account.claim_bind_reward", claimBindReward},
};

}  // namespace
