// What the app asks for at a few addresses that are no operation.
#pragma once

#include <optional>

#include "services/Service.h"

namespace Services {

std::optional<Answer> FixedAnswer(const Request& request, const Options& options);

}  // namespace Services
