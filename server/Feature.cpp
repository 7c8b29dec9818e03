#include "server/Feature.h"

#include <map>
#include <stdexcept>
#include <string>
#include <vector>

namespace {

// Features register before main, in no certain order: these must exist when the first one does.
auto& handlers() {
  static std::map<std::string, Feature::Handle, std::less<>> all;
  return all;
}

auto& listeners() {
  static std::vector<ActListener::Listen> all;
  return all;
}

auto& jobs() {
  static std::vector<Job> all;
  return all;
}

auto& upkeeps() {
  static std::vector<Upkeep::Run> all;
  return all;
}

}  // namespace

Feature::Feature(std::initializer_list<std::pair<const char*, Handle>> handlers) {
  for (const auto& [name, handle] : handlers) {
    if (!::handlers().emplace(name, handle).second) {
      throw std::logic_error(std::string("two features handle ") + name);
    }
  }
}

Feature::Handle Feature::find(std::string_view name) {
  const auto handler = handlers().find(name);
  return handler == handlers().end() ? nullptr : handler->second;
}

ActListener::ActListener(Listen listen) {
  listeners().push_back(listen);
}

void ActListener::tell(Request& request, const Deed& deed) {
  for (const auto listen : listeners()) listen(request, deed);
}

DailyJob::DailyJob(const char* name, int hour, Job::Run run) {
  jobs().push_back({name, hour, std::move(run)});
}

const std::vector<Job>& DailyJob::all() {
  return jobs();
}

Upkeep::Upkeep(Run run, Turn turn) {
  upkeeps().insert(turn == Turn::Early ? upkeeps().begin() : upkeeps().end(), run);
}

void Upkeep::runAll(Request& request) {
  for (const auto run : upkeeps()) run(request);
}
