// Files that a browser asks for: the app as a web page, once `./run --browser` has made it, and its clips.
#pragma once

#include <optional>

#include "services/Service.h"

namespace Services {

std::optional<Answer> AnswerFile(const Request& request, const Options& options);

}  // namespace Services
