// Runs the screen check on these screens, in all products and window shapes.
#include "ExerciseFixture.h"

class LooksTest : public ExerciseFixture {
 protected:
  // The fourth question, which is in the picture, asks for a word from its letters.
  static Question SpellingQuestion(int id) {
    return {.id = id,
            .concept_id = 1,
            .question = "rainbow",
            .question_type = id == 4 ? "anat" : "mc",
            .a = "mis|raynbow|rainbo",
            .d = "x"};
  }
};

TEST_F(LooksTest, QuestionScreenAndResultsPassTheScreenCheck) {
  for (const std::string product : {"maths", "english", "tables", "spell"}) {
    for (auto [shape, width, height] : {std::tuple("", 1280, 727), {"-narrow", 1024, 768}, {"-wide", 1280, 616}}) {
      app.App().Resize(width, height);
      SignIn(product, placed);
      UserManager::student->first_name = "Maya";
      const bool isSpelling = product == "spell";
      std::vector<Question> questions = Sevens(15);
      if (isSpelling)
        for (Question& question : questions) question = SpellingQuestion(question.id);
      Play("xADay", questions);
      for (int i = 0; i < 3; ++i) AnswerAndGoOn(isSpelling ? "rainbow" : "7");
      app.Picture(product + "-question" + shape);

      SceneParameters::responses = screen->responses;
      SceneParameters::LoadSceneWithExistingParameters("Results");
      app.Wait(1);
      app.Picture(product + "-results" + shape);
    }
  }
}
