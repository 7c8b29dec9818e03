#pragma once

#include <string>

// Passwords are kept as Argon2id hashes. Both functions take a noticeable moment by design.
std::string hashPassword(const std::string& password);
// An empty hash matches nothing, in the same time.
bool matchesPassword(const std::string& password, const std::string& hash);

// For the long random texts that clients make up: a hash of them is all that is kept.
std::string hashToken(const std::string& token);
