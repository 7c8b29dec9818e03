#pragma once

#include <functional>

class Node;
struct Product;

// Fills one of the two cards of a column. A tap on it buys.
void showRechargeItem(Node& card, const Product& product, std::function<void()> buy);
