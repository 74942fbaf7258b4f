#include <gmock/gmock.h>

#include "concepts/elements/boxes/CETextInput.h"
#include "concepts/elements/text/CEHighlight.h"
#include "concepts/elements/text/GlossaryToggle.h"
#include "concepts/scrolling/PageFixture.h"
#include "concepts/scrolling/around/GlossaryPopup.h"
#include "engine/input/Pointer.h"
#include "engine/objects/Stage.h"

using testing::ElementsAre;

class LessonTexts : public ScrollingPageFixture {
 protected:
  std::vector<std::string> MarkedWords() {
    std::vector<std::string> words;
    for (const auto& toggle : page->page->GetAllInSubtree<GlossaryToggle>()) words.push_back(toggle->term.term);
    return words;
  }
  // Returns the colours of all highlighted lines, such as "blue blue ".
  std::string Highlights() {
    std::string colours;
    for (const auto& highlight : page->highlights->GetAllInSubtree<Graphic>()) colours += highlight->object->name + " ";
    return colours;
  }
};

// The glossary only has the terms "add", "f(x)", "factor" and "common factor". They are shown in bold.
TEST_F(LessonTexts, GlossaryMarksOnlyTheFirstUseOfAWordAndPrefersLongerTerms) {
  const struct {
    const char *text, *excluded, *shown;
    size_t toggleCount;
  } cases[] = {{"a common factor is a factor", "", "a <b>common factor</b> is a <b>factor</b>", 2},
               {"adding and add, add", "", "adding and <b>add</b>, add", 1},
               {"Add or add!", "", "Add or add!", 0},  // "Add" isn't "add", and "!" isn't recognised as its end
               {"add a factor", " factor , sum", "<b>add</b> a factor", 1},
               {"<b>add</b> and add", "", "<b>add</b> and add", 1},
               {"<b>we add it</b> and add", "", "<b>we add it</b> and add", 0},  // the bold "add" is the first use
               {"so f(x) is", "", "so <b>f(x)</b> is", 1},
               {"a common\nfactor", "", "a common\n<b>factor</b>", 1}};
  OpenLesson("Words that stand in a line that is long enough.");
  page->glossaryData.data = {{"add"}, {"f(x)"}, {"factor"}, {"common factor"}};
  Ref<CEText> element = Nth<CEText>();
  Ref<Layout> layout = element->Parent()->Parent();
  for (const auto& [text, excluded, shown, toggleCount] : cases) {
    element->text->SetText(text);
    layout->record.excludedTerms = excluded;
    layout->ApplyGlossaryTermsToLayout();
    EXPECT_EQ(element->text->GetText(), shown);
    EXPECT_EQ(MarkedWords().size(), toggleCount) << text;
  }

  element->text->SetText("a common factor");
  element->SetWidth(340);
  layout->ApplyGlossaryTermsToLayout();
  EXPECT_EQ(element->text->GetText(), "a common factor") << "the term is split over two lines";
}

TEST_F(LessonTexts, GlossaryUsesTheEarliestDefinitionForTheSchoolYear) {
  // Each entry begins with the word and its definition, and ends with the stages it's for: KS1 is for children up to
  // year 2, and KS2 for all others.
  page->glossaryData.data = {{"a", "late", "", "", "KS2"},
                             {"b", "both", "", "", "KS1, KS2"},
                             {"b", "all"},
                             {"a", "early", "", "", "KS1"},
                             {"c", "no space", "", "", "KS1,KS2"}};  // isn't recognised as a list of two stages
  const struct {
    std::vector<std::string> yearsOfLesson, definitions;
  } cases[] = {{{"Y1", "EYFS"}, {"early", "both"}},
               {{"KS3"}, {"late", "both"}},
               {{"Y2", "Y4"}, {"early", "both", "no space"}}};  // a lesson for both stages uses every word
  for (const auto& [yearsOfLesson, definitions] : cases) {
    page->conceptData.tags = yearsOfLesson;
    std::vector<std::string> keptDefinitions;
    for (const auto& entry : page->GetEarliestGlossaryDefinitions()) keptDefinitions.push_back(entry.definition);
    EXPECT_THAT(keptDefinitions, testing::UnorderedElementsAreArray(definitions));
  }
}

TEST_F(LessonTexts, GlossaryTipStaysOnTheScreenAndClosesWhenThePageScrolls) {
  ConceptData lesson = LessonOf(
      "An array is even.\nbeside An array again.\nspace\nspace\nspace\nspace\n"
      "A long way to the right and down is a digit.\nAn odd one.\nMore.\nMore.");
  lesson.excludedTerms = {" odd "};
  Open(lesson);
  ASSERT_THAT(MarkedWords(), ElementsAre("array", "even", "digit"));
  const Ref<GlossaryToggle> array = Nth<GlossaryToggle>(0);
  const Ref<GlossaryToggle> digit = Nth<GlossaryToggle>(2);
  for (const Ref<GlossaryToggle>& word : {array, digit}) {
    app.Tap(word);
    app.Tap(Input::PointerPosition());  // a quick second tap mustn't close it again
    app.Settle();
    ASSERT_TRUE(page->glossary->IsActive());
    EXPECT_GE(page->glossary->Corners()[0].y, 0);
    EXPECT_LE(page->glossary->Corners()[2].x, Stage::Size().x);
    const bool hasPicture = word == array;
    EXPECT_EQ(page->glossary->Get<GlossaryPopup>()->glossaryImage->object->IsActive(), hasPicture);
    app.Picture("texts-glossary-" + word->term.term);
  }

  EXPECT_FALSE(array->IsOn());
  app.Tap(digit);
  EXPECT_FALSE(page->glossary->IsActive());

  app.Tap(digit);
  app.Tap("scrollDown");
  app.Wait(0.2);
  EXPECT_FALSE(page->glossary->IsActive() || digit->IsOn());
}

TEST_F(LessonTexts, PhrasesCanHaveTheSameNamesAsMarkup) {
  OpenLesson("point: *So* b is a color. | b | color\nFirst.\nbeside Second.");
  EXPECT_EQ(Nth<CEHighlight>()->text->GetText(),
            "<b>So</b> <b><u color=#A4E4FF>b</u></b> is a <b><u color=#FF8744>color</u></b>.");
}

// Each phrase highlights one of the next lines: the first phrase in blue, and the second in orange.
TEST_F(LessonTexts, TappedPhraseHighlightsTheLinesOfItsColourInItsSection) {
  OpenLesson(
      "point: *So* b is a color. | b | color\nFirst.\nbeside Second.\nyour turn\npoint: Look here. | here\nThird.");
  constexpr int first = 0, second = 1, inOtherSection = 2;
  const std::pair<int, const char*> taps[] = {
      {first, "blue "}, {first, ""}, {first, "blue "}, {second, "orange "}, {first, "blue "}};
  for (const auto& [phrase, highlights] : taps) {
    app.Tap(Nth<HighlightToggle>(phrase));
    app.TapAt(Input::PointerPosition());  // a quick second tap mustn't undo the first
    EXPECT_EQ(Highlights(), highlights);
  }
  app.Picture("texts-highlight");

  ASSERT_TRUE(ScrollTo(app, *page, *Nth<HighlightToggle>(inOtherSection)->object));
  app.Tap(Nth<HighlightToggle>(inOtherSection));
  EXPECT_EQ(Highlights(), "blue blue ") << "the line in the first section is still highlighted";
}

TEST_F(LessonTexts, TextUsesTheStyleAndAlignmentFromTheRecord) {
  constexpr int justified = CDElement::Justified + CDElement::Middle;
  OpenLesson(fmt::format(
      "A *long* sentence that needs two lines, whatever the size of its letters may be, and that ends in the second.\n"
      "  set fontStyle: {}\n  set textAlignment: {}\nyour turn\nnumber: One. | 1\nnumber: Two. | 2\n  set fontStyle: "
      "{}",
      int(CDElement::UpperCase), justified, int(CDElement::Superscript)));
  const Ref<CEText> sentence = Nth<CEText>();
  const TextLayout& layout = sentence->text->object->Get<Text>()->Layout();
  EXPECT_EQ(layout.Lines()[0].right, sentence->text->object->LocalRect().Right());
  EXPECT_LE(layout.Bounds().height, sentence->Height()) << "the builder measures text in capitals";

  auto textWidthOf = [&](size_t box) { return Nth<CETextInput>(box)->box->label->PreferredSize().x; };
  EXPECT_LT(textWidthOf(1), textWidthOf(0)) << "the second is in superscript";
  app.Picture("texts-style");
}
