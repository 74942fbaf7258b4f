// Takes over the rewards that the backend sends.
#pragma once

#include <vector>

#include "network/operations/BackendData.h"

// Stores these rewards in the child's document, without undoing purchases that the backend doesn't know about yet.
void StoreReceivedRewards(const std::vector<BackendData::Reward>& records);
