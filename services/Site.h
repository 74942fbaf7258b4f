// Serves files to browsers: the app as a web page, if `./run --browser` has made it, and its clips.
#pragma once

#include <optional>

#include "services/Service.h"

namespace Services {

std::optional<Answer> AnswerFile(const Request& request, const Options& options);

}  // namespace Services
