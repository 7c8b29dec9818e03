#pragma once

#include <cstdint>

#include "rules/data/Sections.h"

enum class PlayerId : int64_t {};

// Everything one player has. The rules ask it, on the server and on the client alike.
class Player : public Sections {};
