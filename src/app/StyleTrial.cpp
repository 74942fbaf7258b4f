// --style CODE shows the sample questions of a style on the question screen.
#include <fmt/format.h>

#include <stdexcept>

#include "app/SampleRows.h"
#include "app/Trial.h"

static Trial PlanStyleTrial(const TrialRequest& request) {
  for (const std::string& product : request.product.empty() ? SampleRows::products : std::vector{request.product}) {
    std::vector<Question> rows = SampleRows::Load(product, request.name);
    if (rows.empty()) continue;
    if (request.sample < 1 || size_t(request.sample) > rows.size())
      throw std::runtime_error(
          fmt::format("\"{}\" only has samples 1 to {} in {}", request.name, rows.size(), product));
    rows.erase(rows.begin(), rows.begin() + request.sample - 1);
    return {product, "Questions", {.questions = rows, .exercise = "questionTester"}};
  }
  throw std::runtime_error(fmt::format("content/questions/samples has no \"{}\" rows for {}", request.name,
                                       request.product.empty() ? "any product" : request.product));
}
TRIAL("style", PlanStyleTrial)
