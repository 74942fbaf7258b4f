#pragma once

#include "services/Service.h"

// Returns services that run in memory with the fastest hashes, and have the accounts from people.txt.
std::unique_ptr<Services::Service> ServiceWithTestPeople(std::function<void(const std::string&)> log);
