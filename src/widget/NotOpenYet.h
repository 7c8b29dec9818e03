#pragma once

// What the entry of a feature does until that feature is built.
void notOpenYet();
