// --style CODE shows the sample questions of a style on the question screen.
#include <fmt/format.h>

#include <stdexcept>

#include "app/SampleRows.h"
#include "app/Trial.h"

static Trial PlanStyleTrial(const TrialRequest& request) {
  const bool isAnyProduct = request.product.empty();
  const std::vector<std::string> products = isAnyProduct ? SampleRows::products : std::vector{request.product};
  for (const std::string& product : products) {
    std::vector<Question> rows = SampleRows::Load(product, request.name);
    if (rows.empty()) continue;

    const bool hasSample = request.sample >= 1 && size_t(request.sample) <= rows.size();
    if (!hasSample)
      throw std::runtime_error(
          fmt::format("\"{}\" only has samples 1 to {} in {}", request.name, rows.size(), product));
    rows.erase(rows.begin(), rows.begin() + request.sample - 1);  // begin with the requested sample
    return {.product = product, .scene = "Questions", .parameters = {.questions = rows, .exercise = "questionTester"}};
  }
  throw std::runtime_error(fmt::format("content/questions/samples has no \"{}\" rows for {}", request.name,
                                       isAnyProduct ? "any product" : request.product));
}
TRIAL("style", PlanStyleTrial)
