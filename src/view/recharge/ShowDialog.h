#pragma once

#include <functional>

struct Product;

// The test store's counter: shows what is bought, says that nothing is charged, and calls `paid`
// if the player agrees.
void askTestStore(const Product& product, std::function<void()> paid);
