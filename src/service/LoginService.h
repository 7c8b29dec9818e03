#pragma once

#include <string>

#include "engine/Subscription.h"
#include "model/LoginModel.h"
#include "service/Requests.h"

// Logs accounts in and enters districts. What the server answers goes into the login model even if
// the screen that asked has gone.
class LoginService {
 public:
  LoginService(Requests& requests, LoginModel& model) : requests_(requests), model_(model) {}

  void logIn(const std::string& name, const std::string& password);
  void registerAccount(const std::string& name, const std::string& password);
  void createGuest();
  void resume(const RememberedAccount& account);  // logs in with its stored token
  void listDistricts(std::function<void()> listed = {});

  // Gives the current guest account a name and a password; then the reward for it can be claimed.
  void bind(const std::string& name, const std::string& password);
  void claimBindReward(std::function<void(const AwardList&)> claimed);

  // Enters the selected district, and tells `done` whether the account has a role there. Another
  // one is selected once it has been entered.
  void enterDistrict(std::function<void(bool hasRole)> done, int other = 0);
  // Creates a role in the selected district, if there is none by now.
  void createRole(const std::string& name, int head, std::function<void()> done);

  bool busy() const { return bool(login_); }

  [[nodiscard]] Subscription onLogin(std::function<void()> listener) {
    return loggedIn_.listen(std::move(listener));
  }

 private:
  void send(const std::string& request, Requests::Arguments arguments, const std::string& token,
            Requests::Refused refused = {});
  void learn(const Reply& reply);  // takes what is new of the account that is logged in

  Requests& requests_;
  LoginModel& model_;
  PendingReply login_, list_, entry_, binding_;
  Signal<> loggedIn_;
};
