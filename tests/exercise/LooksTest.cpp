// Runs the screen check on these screens, in all products and window shapes.
#include "ExerciseFixture.h"

class LooksTest : public ExerciseFixture {};

TEST_F(LooksTest, QuestionScreenAndResultsPassTheScreenCheck) {
  for (const std::string product : {"maths", "english", "tables", "spell"}) {
    for (auto [shape, width, height] : {std::tuple("", 1280, 727), {"-narrow", 1024, 768}, {"-wide", 1280, 616}}) {
      app.App().Resize(width, height);
      SignIn(product, R"({"assessmentDone":true,"kelvraAge":"6.5"})");
      UserManager::student->first_name = "Maya";
      std::vector<Question> questions = Sevens(15);
      if (product == "spell")
        for (Question& one : questions)
          one = {.id = one.id,
                 .concept_id = 1,
                 .question = "rainbow",
                 .question_type = one.id == 4 ? "anat" : "mc",
                 .a = "mis|raynbow|rainbo",
                 .d = "x"};
      Play("xADay", questions);
      for (int i = 0; i < 3; ++i) AnswerAndGoOn(product == "spell" ? "rainbow" : "7");
      app.Picture(product + "-question" + shape);
      SceneParameters::responses = screen->responses;
      SceneParameters::LoadSceneWithExistingParameters("Results");
      app.Wait(1);
      app.Picture(product + "-results" + shape);
    }
  }
}
