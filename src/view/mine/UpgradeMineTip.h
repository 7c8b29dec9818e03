#pragma once

enum class MineUpgrade : int;

// Asks whether the next level of the mine is worth its silver, or tells what it waits for.
void openUpgradeMineTip(MineUpgrade which);
