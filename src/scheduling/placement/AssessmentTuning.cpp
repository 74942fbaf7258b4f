#include "core/BuildSettings.h"
#include "core/Util.h"
#include "core/helpers/ListQueries.h"
#include "data/QuestionDAO.h"
#include "scheduling/placement/AssessmentManager.h"
#include "state/document/CurrentStateManager.h"

namespace {

std::optional<std::vector<AverageResponse>> cachedResponseData;
int32_t countryOfCache = 0;

// Returns the first value whose threshold isn't below the age. Above all thresholds, returns the extra value at the
// end, or `otherwise` if there's no extra value.
template <class T>
T ValueForAge(const std::vector<T>& values, const std::vector<Decimal>& thresholds, Decimal age, T otherwise) {
  for (size_t i = 0; i < std::min(values.size(), thresholds.size()); ++i) {
    if (age <= thresholds[i]) return values[i];
  }
  return values.size() > thresholds.size() ? values.back() : otherwise;
}

}  // namespace

AssessmentParameters AssessmentManager::GetAssessmentParameters(int productId) {
  if (productId == 0) productId = BuildSettings::Instance->productId;
  auto parameters = Util::LoadJson<AssessmentParameters>("AssessmentParameters", productId);
  if (productId == Constants::ENGLISH && BuildSettings::Instance->isDevelopmentEnabled) {
    parameters.ageStepSize = Decimal(0.1);
  }
  return parameters;
}

Decimal AssessmentManager::GetRoundLength() { return 2 * GetAssessmentParameters().ageRadius + 1; }

int AssessmentManager::GetMaxIterations(Decimal startAge) {
  if (BuildSettings::IsCurrentProduct(Constants::TABLES)) return 0;
  if (startAge == 0) startAge = CurrentStateManager::GetAssessmentData(true)->startAge;
  AssessmentParameters parameters = GetAssessmentParameters();
  return ValueForAge(parameters.iterationCounts, parameters.iterationCountThresholds, startAge,
                     parameters.maxIterations);
}

Decimal AssessmentManager::GetMaxIterationStepSize() {
  const AssessmentParameters parameters = GetAssessmentParameters();
  const std::optional<AssessmentData> stored = CurrentStateManager::GetAssessmentData();
  const bool isSameForAllAges =
      BuildSettings::IsCurrentProduct(Constants::ENGLISH) || BuildSettings::IsCurrentProduct(Constants::SPELL);
  if (!stored || isSameForAllAges) return parameters.maxIterationStepSize;
  return ValueForAge(parameters.iterationStepSizes, parameters.iterationStepSizeThresholds, stored->startAge,
                     parameters.maxIterationStepSize);
}

Task<std::optional<std::vector<AverageResponse>>> AssessmentManager::GetConceptDifficulties(int countryId) {
  const int product = BuildSettings::Instance->productId;
  if (product == Constants::TABLES) co_return std::nullopt;
  if (countryId == -1) countryId = co_await QuestionDAO::Instance->GetCachedCountryId();
  if (cachedResponseData && countryOfCache == countryId) co_return cachedResponseData;

  const auto concepts = co_await QuestionDAO::Instance->GetAllConceptIdsAndKelvraAgesWithColumns({}, countryId);
  const AverageData allAverages = Util::LoadJson<AverageData>("AverageResponses", product);
  std::vector<AverageResponse> averages;
  for (const AverageDataEntry& entry : allAverages.data) {
    const bool isTaughtInCountry = std::ranges::count(concepts, entry.conceptId, &Concept::id) > 0;
    if (isTaughtInCountry) averages.emplace_back(entry);
  }
  cachedResponseData = averages;
  countryOfCache = countryId;
  co_return averages;
}

void AssessmentManager::ClearConceptCache() { cachedResponseData.reset(); }
