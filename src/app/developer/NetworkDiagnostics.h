// Checks whether this device can reach the services that the app needs, all at the same time, and lists the failures.
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/objects/Component.h"
#include "engine/tasks/Task.h"
#include "engine/web/WebRequest.h"
#include "ui/buttons/CTAButton.h"

class NetworkDiagnostics : public Component {
 public:
  using Failure = std::optional<std::string>;  // such as "HTTP status 404 (404)"; null if the check succeeded

  Ref<SceneObject> resultsContainerSuccess, resultsContainerError;
  Ref<CTAButton> backButton;
  Ref<SceneObject> networkErrorRow;  // copied for each failure
  Ref<SceneObject> successImageApi, failImageApi;
  Ref<SceneObject> successImageGraphQl, failImageGraphQl;
  Ref<SceneObject> successImageCatalogue, failImageCatalogue;
  Ref<SceneObject> successImageLessons, failImageLessons;
  Ref<SceneObject> successImageAudio, failImageAudio;
  Ref<SceneObject> successImageKelvraSpellAudio, failImageKelvraSpellAudio;
  Ref<SceneObject> successImageLessonsAudio, failImageLessonsAudio;
  std::vector<std::string> errors;

  Task<Failure> TestConnectionApi();
  Task<Failure> TestConnectionGraphQl();
  Task<Failure> TestConnectionCatalogue();
  Task<Failure> TestConnectionLessons();
  Task<Failure> TestConnectionAudio();
  Task<Failure> TestConnectionAudioSpell();
  Task<Failure> TestConnectionAudioLessons();
  void OnBackButtonPressed();

  void Start() override;

  FIELDS(resultsContainerSuccess, resultsContainerError, backButton, networkErrorRow, successImageApi, failImageApi,
         successImageGraphQl, failImageGraphQl, successImageCatalogue, failImageCatalogue, successImageLessons,
         failImageLessons, successImageAudio, failImageAudio, successImageKelvraSpellAudio, failImageKelvraSpellAudio,
         successImageLessonsAudio, failImageLessonsAudio)
  ACTIONS(OnBackButtonPressed)

 private:
  Task<void> RunConnectionTests();
  Task<Failure> Check(std::function<WebRequest()> makeRequest, Ref<SceneObject> successImage,
                      Ref<SceneObject> failImage);
  void ShowErrors();
};
