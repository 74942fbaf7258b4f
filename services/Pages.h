// All addresses that are no operation.
#pragma once

#include "services/Service.h"

namespace Services {

Answer AnswerOtherAddress(const Request& request, const Options& options);

}  // namespace Services
