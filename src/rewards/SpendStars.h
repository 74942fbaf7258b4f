// All purchases with stars go through SpendStars. The star counter on the screen only shows the result.
#pragma once

int StarBalance();

// Subtracts the price from the current balance. If there aren't enough stars, returns false and changes nothing. Add
// the purchase to the child's document in the same frame, because the document is saved at the end of it.
[[nodiscard]] bool SpendStars(int price);
