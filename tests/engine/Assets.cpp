#include "tests/Assets.h"
