#pragma once

// Why something may not be done: a code whose message stands in the table `langpack`.
// Each feature names its own, in its block of a hundred:
//   constexpr Refusal notUsable{1401};
enum class Refusal : int {};

// Any request may be refused by these.
constexpr Refusal notUnderstood{1001};  // a message of the wrong form, or an unknown request
constexpr Refusal outOfDate{1002};      // a later one has already been answered
constexpr Refusal loginRejected{1003};  // the client returns to the login scene
constexpr Refusal serverFault{1004};
constexpr Refusal otherEdition{1010};  // the client's rules and tables aren't the server's
