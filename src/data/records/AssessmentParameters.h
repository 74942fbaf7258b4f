// The tuning parameters of the placement assessment, with defaults for whatever the product's document leaves out.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/values/Decimal.h"
#include "engine/values/Members.h"

struct AssessmentParameters {
  // --- Ages
  Decimal da1 = Decimal(0.075);  // for each step of confidence below 5, this share of the age is subtracted
  Decimal ra1 = Decimal(4.45);   // the lowest result
  int32_t ra2 = 3;
  Decimal ra3 = Decimal(5.5);

  // --- A round asks 2 × ageRadius + 1 questions, for ages that are ageStepSize apart
  Decimal ageRadius = 2;
  Decimal ageStepSize = Decimal(0.2);

  // --- How far the age moves after a round, and how many rounds there are. A list entry applies to ages up to the
  // threshold with the same index. Ages above all thresholds use the extra entry at the end of the list. Without an
  // extra entry, they use `maxIterationStepSize` or `maxIterations`.
  Decimal maxIterationStepSize = Decimal(0.5);
  int32_t maxIterations = 8;
  int32_t maxShortIterations = 4;
  std::vector<Decimal> iterationStepSizes = {Decimal(0.4), Decimal(0.5), Decimal(0.6)};
  std::vector<Decimal> iterationStepSizeThresholds = {Decimal(5.5), Decimal(7.5)};
  std::vector<int32_t> iterationCounts = {2, 4, 8, 10};
  std::vector<Decimal> iterationCountThresholds = {Decimal(4.5), Decimal(5.5), Decimal(7.5)};

  // --- Scoring
  Decimal pf1 = Decimal(0.01), pf2 = 60;  // times are clamped to this range, in seconds
  Decimal pf3 = 1, pf4 = 3;               // attempts are clamped to this range
  Decimal pf5 = 1, pf6 = 2;               // weights of time and attempts
  Decimal pf7 = Decimal(0.01);            // the smallest number that a score is divided by

  // --- Factors for a round's score. The score decides which list is used, and the child's rating (1 to 5) which entry.
  std::vector<Decimal> lowestPerformance = {Decimal(1.2), Decimal(1.1), 1, 1, Decimal(0.8)};
  std::vector<Decimal> lowPerformance = {Decimal(1.2), Decimal(1.1), 1, 1, 1};
  std::vector<Decimal> highPerformance = {1, 1, 1, Decimal(1.1), Decimal(1.2)};
  std::vector<Decimal> highestPerformance = {Decimal(0.8), 1, 1, Decimal(1.1), Decimal(1.2)};
  Decimal ratingSliderThreshold = Decimal(7.5);  // older children get all five ratings

  RECORD(da1, ra1, ra2, ra3, ageRadius, ageStepSize, maxIterationStepSize, maxIterations, maxShortIterations,
         iterationStepSizes, iterationStepSizeThresholds, iterationCounts, iterationCountThresholds, pf1, pf2, pf3, pf4,
         pf5, pf6, pf7, lowestPerformance, lowPerformance, highPerformance, highestPerformance, ratingSliderThreshold)
};
