#include "concepts/ReportConceptModal.h"

#include "concepts/scrolling/ScrollingConceptManager.h"
#include "localisation/Terms.h"
#include "state/SceneParameters.h"

COMPONENT(ReportConceptModal)

void ReportConceptModal::ShowPopup() {
  AskAbout({.id = SceneParameters::conceptId,
            .send = &NetworkManager::ReportConcept,
            .stateProperty = "reportedConcepts",
            .idsName = "conceptIds",
            .title = Terms::messageReportConcept(),
            .offlineMessage = Terms::messageReportConceptErrorOffline(),
            .errorMessage = Terms::messageReportConceptError(),
            .thanks = Terms::titleThankYouForReportingThisConcept(),
            .willRemain = Terms::messageConceptWillRemainInKelvra()});
}

void ReportConceptModal::ConfirmationPressed() {
  object->GetAbove<ScrollingConceptManager>()->LoadQuestionScene(false);
  object->SetActive(false);
}
