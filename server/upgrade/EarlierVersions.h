#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "rules/Player.h"
#include "rules/Time.h"

struct FightRecord;
class Request;
class Storage;

// All code that only serves games saved by earlier versions. A new game needs none of it: once no
// such game is left, this folder can go, with the calls that then don't compile and the fields
// whose comments name it.

// There was no guide yet when some players came through the first scene. They need none, and get
// what its first step in the town pays.
void passKnownGuide(Request& request);

// Players noted the day of the evening in the arena that was paid last; before that a daily job
// did, for all of them.
std::optional<int64_t> lastPaidEvening(Request& request, PlayerId id);

// Legions didn't keep when their members had last logged in.
Time seenBefore(Request& request, PlayerId member);

// A legion's own section had the name of what its members keep of it. Gives its state with the
// present one.
std::string withLegionHall(const std::string& state);

// Fights didn't keep who had won.
void fightAnew(Request& request, FightRecord& record);

// Fights were stored as JSON before they were compressed.
bool isUncompressed(std::string_view fight);

// Deferred writes stood in the table `waiting` before there was a write-ahead log.
void applyWaitingTable(Storage& database);

// Names were only compared letter by letter. What they look like is added for all there are.
void takeNames(Storage& database);

// The checksum of a record in write-ahead logs of earlier versions.
uint64_t earlierChecksum(int64_t number, std::string_view record);
