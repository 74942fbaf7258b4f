#include "concepts/ReportConceptModal.h"

#include "concepts/scrolling/ScrollingConceptManager.h"
#include "localisation/Terms.h"
#include "state/SceneParameters.h"

COMPONENT(ReportConceptModal)

void ReportConceptModal::ShowPopup() {
  ShowForm({.id = SceneParameters::conceptId,
            .send = &NetworkManager::ReportConcept,
            .stateProperty = "reportedConcepts",
            .idsName = "conceptIds",
            .title = Terms::messageReportConcept(),
            .offlineMessage = Terms::messageReportConceptErrorOffline(),
            .errorMessage = Terms::messageReportConceptError(),
            .thanksTitle = Terms::titleThankYouForReportingThisConcept(),
            .remainsMessage = Terms::messageConceptWillRemainInKelvra()});
}

void ReportConceptModal::ConfirmationPressed() {
  object->GetInParents<ScrollingConceptManager>()->LoadQuestionScene(/*showConceptFeedbackView=*/false);
  object->SetActive(false);
}
