// Answers a few addresses that the app asks for, but that aren't operations.
#pragma once

#include <optional>

#include "services/Service.h"

namespace Services {

std::optional<Answer> FixedAnswer(const Request& request, const Options& options);

}  // namespace Services
