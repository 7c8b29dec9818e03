#include "server/Feature.h"

#include <map>
#include <stdexcept>
#include <string>
#include <tuple>
#include <vector>

#include "rules/Registration.h"

namespace {

using Place = std::pair<Turn, std::string_view>;  // the turn and the file's name

// Features register before main, in no certain order: these must exist when the first one does.
auto& handlers() {
  static std::map<std::string, Feature::Handle, std::less<>> all;
  return all;
}

auto& listeners() {
  static std::multimap<Place, ActListener::Listen> all;
  return all;
}

auto& jobs() {
  static std::vector<Job> all;
  return all;
}

auto& upkeeps() {
  static std::multimap<Place, Upkeep::Run> all;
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

std::vector<std::string> Feature::names() {
  std::vector<std::string> names;
  for (const auto& [name, handler] : handlers()) names.push_back(name);
  return names;
}

std::string_view fileNameOf(const std::source_location& place) {
  const std::string_view path = place.file_name();
  return path.substr(path.rfind('/') + 1);
}

ActListener::ActListener(Listen listen, Turn turn, std::source_location from) {
  listeners().emplace(Place{turn, fileNameOf(from)}, listen);
}

void ActListener::tell(Request& request, const Deed& deed) {
  for (const auto& [place, listen] : listeners()) listen(request, deed);
}

DailyJob::DailyJob(const char* name, int hour, Job::Run run) {
  const auto turn = [](const Job& job) { return std::tie(job.hour, job.name); };
  insertSorted(jobs(), {name, hour, std::move(run)}, turn);
}

const std::vector<Job>& DailyJob::all() {
  return jobs();
}

Upkeep::Upkeep(Run run, Turn turn, std::source_location from) {
  upkeeps().emplace(Place{turn, fileNameOf(from)}, run);
}

void Upkeep::runAll(Request& request) {
  for (const auto& [place, run] : upkeeps()) run(request);
}
