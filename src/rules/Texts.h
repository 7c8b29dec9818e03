#pragma once

#include <cstdint>
#include <initializer_list>
#include <string>
#include <vector>

#include "rules/Refusal.h"

class Tables;

// A text of `client_text`, its "%d" filled with the numbers in order.
std::string clientText(const Tables& tables, int id, std::initializer_list<int64_t> numbers = {});

// What the player is told about a result code of the server, its "%s" filled with the name of the
// thing that is missing.
std::string resultMessage(const Tables& tables, Refusal code, const std::string& thing = {});

// A mail's title or body, its "%s" filled with the mail's parameters in order. Empty if this
// version of the game doesn't know the mail.
std::string mailText(const Tables& tables, int code,
                     const std::vector<std::string>& parameters = {});

// The title that belongs to a mail's body.
std::string mailTitle(const Tables& tables, int body,
                      const std::vector<std::string>& parameters = {});
