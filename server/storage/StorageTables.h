#pragma once

#include <cstdint>

// A storage tells the newest edition that has written there. Older ones don't start with it: they
// would lose what they don't know, and pay again what was paid in a new way. So raise this number
// with whatever the server stores from now on, be it a field of a section or another meaning of an
// old one. What only the tables of `res/data` bring doesn't count.
inline constexpr int64_t storageEdition = 3;

// All tables, in SQLite's dialect. Each start runs this, so that a new table or index is added to
// an existing database as well; a new column needs its own ALTER TABLE.
//
// - state, change: `owner` is a player's id or the negative number of a district. The changes since
//   the state was last written as a whole are JSON merge patches, in the order of their numbers.
// - outline: what lists show of each player.
// - parcel: what others have left for players who weren't in memory.
// - chat: a room belongs to a district, a legion or a player.
// - look: what players and legions look to be called (`lookOf`), so that no two names look alike.
// - gift_code: `uses` is how many accounts may still redeem the code; redeemed_from: how many of a
//   network have.
inline constexpr const char* storageTables = R"(
  CREATE TABLE IF NOT EXISTS account (id INTEGER PRIMARY KEY AUTOINCREMENT,
    name TEXT UNIQUE COLLATE NOCASE, password TEXT, created INTEGER NOT NULL,
    district INTEGER NOT NULL DEFAULT 0, bind_reward INTEGER NOT NULL DEFAULT 0);
  CREATE TABLE IF NOT EXISTS token (hash TEXT PRIMARY KEY, account INTEGER NOT NULL,
    created INTEGER NOT NULL) WITHOUT ROWID;
  CREATE INDEX IF NOT EXISTS token_account ON token (account);
  CREATE TABLE IF NOT EXISTS known_address (account INTEGER NOT NULL, address TEXT NOT NULL,
    used INTEGER NOT NULL, PRIMARY KEY (account, address)) WITHOUT ROWID;
  CREATE TABLE IF NOT EXISTS session (key TEXT PRIMARY KEY, account INTEGER NOT NULL,
    player INTEGER NOT NULL, request INTEGER NOT NULL, answer TEXT NOT NULL,
    used INTEGER NOT NULL) WITHOUT ROWID;
  CREATE INDEX IF NOT EXISTS session_player ON session (player);
  CREATE TABLE IF NOT EXISTS player (id INTEGER PRIMARY KEY AUTOINCREMENT, account INTEGER NOT NULL,
    district INTEGER NOT NULL, name TEXT NOT NULL,
    UNIQUE (account, district), UNIQUE (district, name));
  CREATE TABLE IF NOT EXISTS look (kind TEXT NOT NULL, district INTEGER NOT NULL,
    look TEXT NOT NULL, PRIMARY KEY (kind, district, look)) WITHOUT ROWID;
  CREATE TABLE IF NOT EXISTS state (owner INTEGER PRIMARY KEY, json TEXT NOT NULL);
  CREATE TABLE IF NOT EXISTS change (owner INTEGER NOT NULL, number INTEGER NOT NULL,
    json TEXT NOT NULL, PRIMARY KEY (owner, number)) WITHOUT ROWID;
  CREATE TABLE IF NOT EXISTS outline (player INTEGER PRIMARY KEY, json TEXT NOT NULL);
  CREATE TABLE IF NOT EXISTS parcel (id INTEGER PRIMARY KEY AUTOINCREMENT, owner INTEGER NOT NULL,
    json TEXT NOT NULL);
  CREATE INDEX IF NOT EXISTS parcel_owner ON parcel (owner);
  CREATE TABLE IF NOT EXISTS fight (id INTEGER PRIMARY KEY AUTOINCREMENT, time INTEGER NOT NULL,
    kept INTEGER NOT NULL, json BLOB NOT NULL);
  CREATE INDEX IF NOT EXISTS fight_time ON fight (kept, time);
  CREATE INDEX IF NOT EXISTS session_account ON session (account);
  CREATE INDEX IF NOT EXISTS session_used ON session (used);
  CREATE TABLE IF NOT EXISTS standing (id INTEGER PRIMARY KEY, ranking TEXT NOT NULL,
    pool INTEGER NOT NULL, run INTEGER NOT NULL, owner INTEGER NOT NULL, district INTEGER NOT NULL,
    score INTEGER NOT NULL, paid INTEGER NOT NULL DEFAULT 0, UNIQUE (ranking, pool, run, owner));
  DROP INDEX IF EXISTS standing_score;
  CREATE INDEX IF NOT EXISTS standing_place ON standing (ranking, pool, run, score DESC, id);
  CREATE INDEX IF NOT EXISTS player_district ON player (district, account);
  CREATE INDEX IF NOT EXISTS player_in_any_case ON player (district, name COLLATE NOCASE);
  CREATE TABLE IF NOT EXISTS legion (id INTEGER PRIMARY KEY AUTOINCREMENT,
    district INTEGER NOT NULL, name TEXT NOT NULL, exp INTEGER NOT NULL DEFAULT 0,
    UNIQUE (district, name));
  CREATE INDEX IF NOT EXISTS legion_exp ON legion (district, exp);
  CREATE INDEX IF NOT EXISTS legion_district ON legion (district, id);
  CREATE TABLE IF NOT EXISTS chat (id INTEGER PRIMARY KEY AUTOINCREMENT, room TEXT NOT NULL,
    json TEXT NOT NULL);
  CREATE INDEX IF NOT EXISTS chat_room ON chat (room, id);
  CREATE TABLE IF NOT EXISTS gift_code (code TEXT PRIMARY KEY COLLATE NOCASE, awards TEXT NOT NULL,
    uses INTEGER NOT NULL, ends INTEGER NOT NULL) WITHOUT ROWID;
  CREATE TABLE IF NOT EXISTS redeemed (account INTEGER NOT NULL, code TEXT NOT NULL COLLATE NOCASE,
    PRIMARY KEY (account, code)) WITHOUT ROWID;
  CREATE TABLE IF NOT EXISTS redeemed_from (code TEXT NOT NULL COLLATE NOCASE,
    network TEXT NOT NULL, uses INTEGER NOT NULL, PRIMARY KEY (code, network)) WITHOUT ROWID;
  CREATE TABLE IF NOT EXISTS service_letter (id INTEGER PRIMARY KEY AUTOINCREMENT,
    player INTEGER NOT NULL, time INTEGER NOT NULL, text TEXT NOT NULL);
  CREATE TABLE IF NOT EXISTS review (id INTEGER PRIMARY KEY AUTOINCREMENT, tank INTEGER NOT NULL,
    player INTEGER NOT NULL, text TEXT NOT NULL, time INTEGER NOT NULL,
    likes INTEGER NOT NULL DEFAULT 0, UNIQUE (tank, player));
  CREATE INDEX IF NOT EXISTS review_likes ON review (tank, likes);
  CREATE TABLE IF NOT EXISTS review_like (review INTEGER NOT NULL, player INTEGER NOT NULL,
    PRIMARY KEY (review, player)) WITHOUT ROWID;
)";
