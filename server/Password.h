#pragma once

#include <string>

// Passwords are kept as Argon2id hashes. Both functions take a noticeable moment by design.
std::string hashPassword(const std::string& password);
// An empty hash matches nothing, in the same time.
bool matchesPassword(const std::string& password, const std::string& hash);

// What a client keeps in place of a password: long, random, and stored here as a hash only.
std::string makeToken();
std::string hashToken(const std::string& token);
