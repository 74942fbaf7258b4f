#include "engine/objects/Component.h"
#include "state/SceneParameters.h"

// Not built yet: the explanations of concepts. Until then their scenes lead straight to the questions.
class SkippedExplanation : public Component {
 public:
  void Start() override { SceneParameters::LoadSceneWithExistingParameters("Questions"); }
};
COMPONENT(SkippedExplanation)
