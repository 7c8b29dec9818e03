#pragma once

#include "rules/Ids.h"

// Announces a chapter that has just opened, over whatever is shown.
void announceChapter(ChapterId chapter);
