#include "service/LoginService.h"

void LoginService::logIn(const std::string& name, const std::string& password) {
  const std::string token = makeSecret();
  send("account.login", {{"name", name}, {"password", password}, {"token", token}}, token);
}

void LoginService::registerAccount(const std::string& name, const std::string& password) {
  const std::string token = makeSecret();
  send("account.register", {{"name", name}, {"password", password}, {"token", token}}, token);
}

void LoginService::createGuest() {
  const std::string token = makeSecret();
  send("account.create_guest", {{"token", token}}, token);
}

void LoginService::resume(const RememberedAccount& account) {
  const std::string token = account.token;
  send("account.resume", {{"token", token}}, token, [this, token](Refusal code) {
    if (code == loginRejected) model_.refuse(token);
  });
}

void LoginService::send(const std::string& request, Requests::Arguments arguments,
                        const std::string& token, Requests::Refused refused) {
  login_ = requests_.send(
      request, arguments,
      [this, token](const Reply& reply) {
        model_.remember({reply.get<AccountInfo>("account"), token});
        listDistricts();
        loggedIn_();
      },
      std::move(refused));
}

void LoginService::listDistricts(std::function<void()> listed) {
  list_ =
      requests_.send("district.list", {}, [this, listed = std::move(listed)](const Reply& reply) {
        model_.setDistricts(reply.get<std::vector<DistrictInfo>>("districts"));
        if (listed) listed();
      });
}

void LoginService::enterDistrict(std::function<void(bool)> done, int other) {
  if (entry_) return;
  const DistrictInfo* district = model_.district();
  const int number = other != 0 ? other : district ? district->number : 0;
  entry_ = requests_.send("district.enter", {{"district", number}},
                          [this, done = std::move(done), other](const Reply& reply) {
                            if (reply.has("address")) {
                              requests_.moveTo(reply.get<std::string>("address"));
                              return enterDistrict(done, other);
                            }
                            if (other != 0) model_.choose(other);
                            done(reply.has("state"));
                          });
}

void LoginService::createRole(const std::string& name, int head, std::function<void()> done) {
  // Entered anew: if the connection was lost meanwhile, the server knows only where a role plays.
  enterDistrict([=, this](bool hasRole) {
    if (hasRole) return done();
    entry_ = requests_.send("role.create", {{"head", head}, {"name", name}},
                            [done](const Reply&) { done(); });
  });
}

void LoginService::bind(const std::string& name, const std::string& password) {
  if (binding_) return;
  binding_ = requests_.send("account.bind", {{"name", name}, {"password", password}},
                            [this](const Reply& reply) { learn(reply); });
}

void LoginService::claimBindReward(std::function<void(const AwardList&)> claimed) {
  if (binding_) return;
  const DistrictInfo* district = model_.district();
  binding_ = requests_.send(
      "account.claim_bind_reward", {{"district", district ? district->number : 0}},
      [this, claimed = std::move(claimed)](const Reply& reply) {
        learn(reply);
        claimed(reply.awards());
      },
      [this](Refusal why) {
        if (why != rewardTaken || !model_.account()) return;
        // On another device. The button that was refused stays until the page opens anew.
        RememberedAccount known = *model_.account();
        known.account.rewarded = true;
        model_.remember(std::move(known), false);
      });
}

void LoginService::learn(const Reply& reply) {
  if (!model_.account()) return;
  model_.remember({reply.get<AccountInfo>("account"), model_.account()->token});
}
