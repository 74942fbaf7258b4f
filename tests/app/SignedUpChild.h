// A child who has signed up at the local services, and has found its level.
#pragma once

#include "engine/values/Random.h"
#include "support/GuestChild.h"

class SignedUpChild : public GuestChild, public testing::WithParamInterface<std::string> {
 protected:
  bool Knows(const Question&) override { return true; }

  void SignUpAndBegin() {
    Random::Seed(7);
    product = GetParam();
    GoOnline();
    GetStarted();
    OpenSettings();  // where a guest is asked to sign up
    ASSERT_NO_FATAL_FAILURE(FillInSignUp());
    ASSERT_NO_FATAL_FAILURE(product == "tables" ? DoFirstTable() : DoPlacement());
    PutNewsAway();
  }
  void PutNewsAway() {
    if (Zone()->choiceModal->object->IsActive()) Tap("LearnView/choiceModal/modal/buttons/primaryButton");
    FollowTour();
  }
};

#define FOR_EVERY_PRODUCT(Suite)                                                                    \
  INSTANTIATE_TEST_SUITE_P(Products, Suite, testing::Values("maths", "english", "tables", "spell"), \
                           [](const auto& row) { return row.param; });
