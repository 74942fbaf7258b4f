#pragma once

#include "services/Service.h"

// Services in memory, with the quickest hashes and those of people.txt.
std::unique_ptr<Services::Service> ServiceWithTestPeople(std::function<void(const std::string&)> log);
