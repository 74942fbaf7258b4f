// Provides the stand-in backend for a test. While this object exists, the app's addresses point to it, and requests
// that the real backend wouldn't understand fail the test.
//
//   AppDriver app;
//   TestBackend backend;
//   backend.server.AnswerNext("POST", "/api/updatestudent", {.status = 500});
#pragma once

#include <gtest/gtest.h>

#include "core/BuildSettings.h"
#include "core/Deployment.h"
#include "support/backend/FakeBackend.h"

class TestBackend : public FakeBackend {
 public:
  TestBackend() : FakeBackend([](const std::string& fault) { ADD_FAILURE() << "wrong request: " << fault; }) {
    BuildSettings& settings = *BuildSettings::Instance;
    settings.baseUrl = Address() + "/api/";
    settings.internetConnectivityUrl = Address() + "/api/checkconnection";
    settings.graphQLUrl = Address() + "/graphql";

    Deployment& deployment = Deployment::Get();
    deployment.local.api = deployment.local.graphQL = Address();
    deployment.appVersionService = deployment.contentApi = Address();
    deployment.userLocation = deployment.userLocationPreproduction = Address();
    for (std::string* bucket :
         {&deployment.speechBucket, &deployment.speechTestBucket, &deployment.spellingSpeechBucket,
          &deployment.spellingSpeechTestBucket, &deployment.conceptSpeechBucket, &deployment.conceptSpeechTestBucket,
          &deployment.conceptBucket, &deployment.conceptTestBucket, &deployment.contentCatalogue,
          &deployment.contentTestCatalogue}) {
      *bucket = Address();
    }
  }
  ~TestBackend() {
    *BuildSettings::Instance = settingsBefore;
    Deployment::Get() = deploymentBefore;
  }

 private:
  BuildSettings settingsBefore = *BuildSettings::Instance;
  Deployment deploymentBefore = Deployment::Get();
};
