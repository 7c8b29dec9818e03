#pragma once

#include <string>

#include "rules/data/Fields.h"

// A named value of a request to the server, as JSON.
struct Argument {
  template <class T>
  Argument(const char* name, const T& value) : name(name) {
    Fields::append(json, value);
  }
  Argument(const char* name, const char* value) : Argument(name, std::string(value)) {}

  std::string name, json;
};
