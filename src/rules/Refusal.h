#pragma once

// Why something may not be done: a code whose message stands in the table `langpack`.
// Each feature names its own, in its block of a hundred:
//   constexpr Refusal notUsable{1401};
enum class Refusal : int {};
