#pragma once

#include <filesystem>

class Storage;
class Tables;

// Takes in the gift codes of a file, a line each: the code, how many accounts may redeem it, the
// last day on which it can be redeemed or "-", and the awards as type:num or type:num:id.
//   VICTORY8 5000 2026-12-31 1:200 14:2:7
// Codes that the storage has stay as they are. Throws std::runtime_error, naming the line, also for
// an award that the tables don't know and for amounts that nobody can have meant.
void readGiftCodes(Storage& storage, const Tables& tables, const std::filesystem::path& file);
