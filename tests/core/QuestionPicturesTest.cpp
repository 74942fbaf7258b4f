#include "CoreFixture.h"

struct QuestionPictures : CoreFixture {};

TEST_F(QuestionPictures, AreFoundInTheRightFieldsOfEachStyle) {
  struct {
    const char *what, *type;
    Util::QuestionTexts texts;
    std::vector<std::string> names;
  } cases[] = {
      {"the last one in the text, and any in the answers",
       "Multiple Choice 2",
       {.question = "Count the #apples and the #pears here", .a = "#Big cat ", .b = "7"},
       {"pears", "Big cat"}},
      {"in the text, a name only ends at a space, but in the hint, a full stop ends it, too",
       "text",
       {.question = "Look at the #dog.", .hint = "Find #tree_2."},
       {"dog.", "tree_2"}},
      {"a # without a name", "text", {.question = "Look", .hint = "Find #"}, {}},
      {"word searches don't show this hint", "WS", {.hint = "Find #tree"}, {}},
      {"the fruit to count", "DD 2", {.b = "3|#pear|x"}, {"pear"}},
      {"apples, if no fruit is given", "DD", {.b = "3"}, {"DDAPPLE"}},
      {"a name without a #", "DD", {.b = "3|pear"}, {}},
      {"the fruit and the answers", "DDMC", {.b = "3|#pear", .c = "#one|two|#three"}, {"pear", "one", "three"}},
      {"apples on the scales, and an answer", "scales", {.a = "2|kg|", .b = "2|kg", .c = "#cat"}, {"DDAPPLE", "cat"}},
      {"things on the scales, and an answer", "scales multiple", {.a = "#a,#b|#c", .c = "#d"}, {"a", "b", "d"}},
      {"only the handle, because the text names a scale",
       "Sliding ",
       {.question = "Move the #car", .a = "#big|#small"},
       {"small"}},
      {"the usual handle, and the left end", "sliding", {.a = "big|small", .c = "#road"}, {"ARROW", "road"}},
      {"both ends of each link, the second one first", "linking", {.a = "#cat|#dog"}, {"dog", "cat"}},
      {"a link with the same picture at both ends", "linking", {.b = "#cow"}, {"cow", "cow"}},
      {"only the first part", "match", {.a = " #cat|#dog"}, {"cat"}},
      {"things to remember, and the options",
       "timer",
       {.a = "#one,#two", .b = "#three|#four,#five"},
       {"one", "two", "three", "four", "five"}},
      {"the values and labels of the boxes", "sorting", {.a = "x|#p,#q", .c = "#r|#s"}, {"p", "q", "r", "s"}},
      {"answers get a degree sign", "measure angle", {.c = "#30 |45"}, {"30°"}},
      {"a style without pictures", "t/f", {.a = "#cat"}, {}},
      {"a name loses each #", "TF", {.a = "a#b#c"}, {"abc"}},
      {"a picture can't be traced", "tracing", {.a = "#cat"}, {"#cat"}},
  };
  for (auto& [what, type, texts, names] : cases) {
    texts.question_type = type;
    EXPECT_EQ(Util::GetImagesInQuestion(texts), names) << type << ": " << what;
  }
}

// Each of the first six letters has a form and a guide, and may have pictures of its strokes. They are numbered, and
// end at the first gap, which is after éComplete2 here.
TEST_F(QuestionPictures, IncludeTheLettersOfTracedWords) {
  ScopedProductSettings spelling("spell");
  Package({"picture éComplete1", "picture éComplete2", "picture éComplete4"});
  const Util::QuestionTexts question = {.question = "ébcdefgh", .question_type = "tracing", .d = "See the #cat"};
  EXPECT_EQ(Util::GetImagesInQuestion(question),
            (std::vector<std::string>{"cat", "éForm", "éGuide", "éComplete1", "éComplete2", "bForm", "bGuide", "cForm",
                                      "cGuide", "dForm", "dGuide", "eForm", "eGuide", "fForm", "fGuide"}));
}

TEST_F(QuestionPictures, AreAlsoFoundInRecordsWithOptionalFields) {
  const struct {
    std::string question, question_type;
    std::optional<std::string> a, b, c, d, hint;
  } question{.question = "Look at the #dog", .question_type = "mc", .a = "#cat"};
  EXPECT_EQ(Util::GetImagesInQuestion(question), (std::vector<std::string>{"dog", "cat"}));
}
