#pragma once

#include <string>

// Passwords are kept as Argon2id hashes. Both functions take a noticeable moment by design.
std::string hashPassword(const std::string& password);
// An empty hash matches nothing, in the same time.
bool matchesPassword(const std::string& password, const std::string& hash);

// 128 random bits in hexadecimal: an id that can't be guessed.
std::string randomId();

// Clients create these secrets, of which only the hash is stored.
std::string hashToken(const std::string& token);
