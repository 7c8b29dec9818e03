#include "engine/Subscription.h"

template class Signal<>;
