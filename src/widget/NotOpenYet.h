#pragma once

// What the entry of a feature does that isn't offered to this player yet.
void notOpenYet();
