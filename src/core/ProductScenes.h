// The scenes that each build contains. The part before the slash has no effect.
#pragma once

#include <string>
#include <vector>

namespace ProductScenes {

using Scenes = std::vector<std::string>;

inline const std::string splashScene = "Splash/Splash";
inline const std::string accessCodesScene = "Login/AccessCodeLogin";
inline const std::string sceneSelectorScene = "Splash/SceneSelector";          // development builds only
inline const std::string baselineSimulatorScene = "Splash/BaselineSimulator";  // also development builds only

inline const Scenes allAppScenes = {"Login/Login",
                                    "MainMenu/MainMenu",
                                    "Questions/ConceptExplanation",
                                    "Questions/ScrollingConceptExplanation",
                                    "Questions/ExerciseIntro",
                                    "Questions/Questions",
                                    "Questions/Results",
                                    "Splash/NetworkDiagnostics"};
inline const Scenes mathsScenes = {"Games/BakeryBlast", "Games/HungryDonkey", "Games/MathsExplosion",
                                   "Games/MonkeyMania", "MainMenu/Pet",       "Questions/ResultsBaseline"};
inline const Scenes englishScenes = {"Games/Crossword", "Games/WordSearch", "MainMenu/MyTravels",
                                     "Questions/ResultsBaseline"};
inline const Scenes tablesScenes = {"Games/SixtySecondChallenge", "MainMenu/Panda"};
inline const Scenes spellScenes = {"Games/Muddle", "Games/Spaceman", "MainMenu/Wizard", "Questions/ResultsBaseline"};

// The two preview builds contain only these scenes.
inline const Scenes sampleQuestionsScenes = {"Questions/ConceptExplanation", "Questions/ScrollingConceptExplanation",
                                             "Questions/Questions", "Questions/ResultsSampleContent"};
inline const Scenes previewExtrasScenes = {"Questions/ConceptExplanation", "Questions/ScrollingConceptExplanation",
                                           "Questions/Questions", "Questions/Results"};

// Scenes that are downloaded instead of packaged. Currently, there are none.
inline Scenes RemoteScenes() { return {}; }

}  // namespace ProductScenes
