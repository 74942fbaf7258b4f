#include <gmock/gmock.h>

#include <algorithm>

#include "concepts/LessonPlayer.h"
#include "concepts/elements/boxes/CEDropdown.h"
#include "concepts/elements/tables/CETable.h"
#include "concepts/elements/tasks/CLMultipleChoice.h"
#include "concepts/elements/text/CEText.h"
#include "concepts/scrolling/Kinds.h"
#include "concepts/scrolling/PageFixture.h"
#include "core/Deployment.h"
#include "core/Util.h"
#include "engine/scenes/Scenes.h"
#include "engine/values/Clock.h"
#include "engine/values/JsonRecords.h"
#include "engine/values/Random.h"
#include "localisation/Terms.h"
#include "state/SceneParameters.h"

// A stand-in for any element that uses the toolbox. Its answer is right at the second Check.
class ProbeElement : public Element {
 public:
  int checks = 0, resets = 0;
  std::string Type() const override { return "clock"; }
  bool AllowReset() const override { return true; }
  void Grade() override {
    ++checks;
    if (checks == 1) Page().MarkIncorrect(*this);
    else Page().MarkCorrect(*this);
  }
  void Reset() override { resets++; }
};
COMPONENT(ProbeElement)
ELEMENT_KIND("probe", "concepts/ProbeElement")

class ScrollingPage : public ScrollingPageFixture {
 protected:
  static CDLayout Section(const char* section) { return {.type = "section", .section = section}; }
  static CDLayout Spacer(int height) { return {.type = "spacer", .height = height}; }
  static CDLayout Probe(CDElement record = {}) {
    record.type = "probe";
    record.width = record.height = 200;
    record.scaleX = record.scaleY = 1;
    return {.type = "custom", .frames = {{{record}}}, .height = 240};
  }
  Ref<Frame> Option(size_t choice, size_t option) { return Nth<CLMultipleChoice>(choice)->frames.at(option); }
  // Taps this option of this question. Both are counted from 0.
  void Answer(size_t choice, size_t option) {
    ASSERT_TRUE(ScrollTo(app, *page, *Option(choice, option)->object));
    app.Tap(Option(choice, option));
    app.Settle();
  }
  void AnswerAll(const std::vector<std::pair<size_t, size_t>>& choicesAndOptions) {
    for (const auto& [choice, option] : choicesAndOptions) Answer(choice, option);
  }
  // A probe is only right at the second check.
  void SolveProbe() {
    Check();
    Check();
  }
  std::vector<int> StarsOfSections() const {
    std::vector<int> stars;
    for (const auto& section : page->sections) stars.push_back(section.stars);
    return stars;
  }

  // The first option of a question is right, or all those with a question mark. Question C is in the second section.
  const std::string twoSections =
      "Some words.\nyour turn\nchoice: A? | 1 | 2\nchoice: B? | 3 | 4 | 5\nchallenge\nchoice: C? | ?6 | ?7 | 8 | 9";
};

TEST_F(ScrollingPage, StopsAtTheEndOfASectionUntilItsTasksAreDone) {
  OpenLesson(twoSections);
  EXPECT_THAT(StarsOfSections(), testing::ElementsAre(2, 1));
  app.PictureInAllShapes("scrolling-top");
  EXPECT_FALSE(ScrollTo(app, *page, *Option(2, 3)->object)) << "it's in the second section";
  EXPECT_TRUE(page->scrollWarning->IsActive());
  app.Picture("scrolling-held");

  AnswerAll({{0, 0}, {1, 0}});
  app.PictureInAllShapes("scrolling-next");
  Tap("nextButton");
  EXPECT_FALSE(page->scrollWarning->IsActive());
  EXPECT_TRUE(ScrollTo(app, *page, *Option(2, 3)->object));
}

TEST_F(ScrollingPage, WrongChoiceGetsAMessageAndTheRightOneNeedsNoCheck) {
  OpenLesson(twoSections);
  Answer(0, 1);
  EXPECT_TRUE(page->responseArea->object->IsActive());
  Answer(0, 0);
  EXPECT_EQ(page->TotalStars, 1);
  EXPECT_FALSE(page->toolbox->IsActive());
}

TEST_F(ScrollingPage, ChoiceWithTwoRightOptionsNeedsBoth) {
  OpenTask<CLMultipleChoice>("choice: C? | ?6 | ?7 | 8 | 9");
  Tap(Option(0, 0));
  EXPECT_EQ(page->TotalStars, 0);
  Tap(Option(0, 1));
  EXPECT_EQ(page->TotalStars, 1);
}

TEST_F(ScrollingPage, PassesStarsMistakesAndTimeOnAtTheEnd) {
  OpenLesson(twoSections);
  Answer(0, 1);  // the only mistake
  AnswerAll({{0, 0}, {1, 0}});
  Tap("nextButton");
  AnswerAll({{2, 0}, {2, 1}});
  Tap("nextButton");
  app.PictureInAllShapes("scrolling-end");

  page->StartTime = Clock::Now() - 95.2;
  app.Tap("loadQuestionsButton");
  EXPECT_EQ(SceneParameters::conceptStars, 3);
  EXPECT_EQ(SceneParameters::conceptMaxStars, 3);
  EXPECT_EQ(SceneParameters::conceptStarsOnFirstAttempt, 2);
  EXPECT_EQ(SceneParameters::conceptTimeTaken, 95);
  EXPECT_EQ(SceneParameters::conceptType, Constants::ConceptType::Scrolling);
  EXPECT_TRUE(page->conceptFeedbackView->object->IsActive());
}

// The page stops at the same point with the toolbox open or closed, so that it doesn't jump back when the toolbox
// closes.
TEST_F(ScrollingPage, StopsWhereTheLastReachableRowIsVisible) {
  const CDLayout choice = LayoutOf("choice: Still open? | 1 | 2");
  // The first task needs the toolbox. If the gap below it is wide, it's off screen at the point where the page stops.
  for (auto [gap, hasToolbox] : {std::pair(50, true), {900, false}}) {
    Open({.title = "Held",
          .layouts = {Spacer(900), Probe(), Spacer(gap), choice, Section("challenge"), Spacer(1500), Probe(),
                      Section("break")}});
    EXPECT_FALSE(ScrollTo(app, *page, *page->footer));
    EXPECT_EQ(page->toolbox->IsActive(), hasToolbox);
    EXPECT_TRUE(page->scrollWarning->IsActive());

    const float bottomOfLastRow = Nth<CLMultipleChoice>()->object->Corners()[0].y;
    EXPECT_GE(bottomOfLastRow, page->scrollWarning->Corners()[1].y) << gap;
    EXPECT_NEAR(bottomOfLastRow, page->toolbox->Height() + page->scrollWarning->Height(), 30) << gap;
  }
}

TEST_F(ScrollingPage, ScrollingFromAnOptionDoesntAnswer) {
  OpenLesson(twoSections);
  app.Drag(Option(0, 1), Option(0, 1)->object->Position() + Vec2(0, 200));
  app.Settle();
  EXPECT_FALSE(Nth<CLMultipleChoice>()->hasBeenAnsweredIncorrectly);
  EXPECT_LT(page->scrollView->Position().y, 1);
}

TEST_F(ScrollingPage, AnsweredChoiceIgnoresFurtherTaps) {
  OpenLesson(twoSections);
  Answer(0, 0);
  Answer(0, 0);
  Answer(0, 1);
  EXPECT_EQ(page->TotalStars, 1);
  EXPECT_FALSE(Nth<CLMultipleChoice>()->hasBeenAnsweredIncorrectly);
}

TEST_F(ScrollingPage, MistakesInOtherTasksDontGetTheMessageForTables) {
  OpenTask<CETable>("pick: Which are odd?\n  ?1 | 2 | ?3\nchoice: A? | 1 | 2\ngap: A is __. | 1 | 2");
  Tap(Nth<CFTableCell>(1));
  Check();
  EXPECT_EQ(page->responseMessage->GetText(), Terms::messageConceptTableIncorrect());
  Nth<CEDropdown>()->Grade();
  EXPECT_NE(page->responseMessage->GetText(), Terms::messageConceptTableIncorrect());
  Answer(0, 1);
  EXPECT_TRUE(Nth<CLMultipleChoice>()->hasBeenAnsweredIncorrectly);
  EXPECT_NE(page->responseMessage->GetText(), Terms::messageConceptTableIncorrect());
}

TEST_F(ScrollingPage, OnlyCountsMarkableTasksThatAreFollowedByAHeading) {
  const CDLayout task = Probe();
  const CDLayout staticTask = Probe({.isStatic = true});
  const CDLayout ungradedTask = Probe({.ungraded = true});
  const CDLayout unknownLayout = {.type = "unknown"};
  std::vector<CDLayout> layouts;
  auto add = [&](const std::vector<CDLayout>& more) { layouts.insert(layouts.end(), more.begin(), more.end()); };
  add({task, staticTask, ungradedTask, Section("yourTurn")});
  add({Spacer(90), Section("challenge")});  // without any task, this isn't a section
  add({task, unknownLayout, task, Section("break")});
  add({task});  // has no heading below
  Open({.title = "Counting", .layouts = layouts});
  EXPECT_THAT(StarsOfSections(), testing::ElementsAre(1, 2));
  EXPECT_EQ(page->ConceptStars, 3);
}

TEST_F(ScrollingPage, ToolboxResetsAndChecksATask) {
  Open({.title = "Short", .layouts = {Probe(), Section("challenge"), Spacer(1500), Probe(), Section("break")}});
  const Ref<ProbeElement> task = Nth<ProbeElement>();
  ASSERT_TRUE(ScrollTo(app, *page, *task->object));
  app.PictureInAllShapes("scrolling-toolbox");
  Reset();
  EXPECT_EQ(task->resets, 1);
  SolveProbe();
  EXPECT_EQ(page->TotalStars, 1);
  EXPECT_EQ(page->StarsOnFirstAttempt, 0);
}

// The first section must fill the screen. This one is so short that the header grows.
TEST_F(ScrollingPage, NextScrollsToTheHeadingEvenIfTheHeaderHasGrown) {
  Open({.title = "Short", .layouts = {Probe(), Section("challenge"), Spacer(1500), Probe(), Section("break")}});
  ASSERT_TRUE(ScrollTo(app, *page, *Nth<ProbeElement>()->object));
  SolveProbe();
  Tap("nextButton");
  EXPECT_NEAR(page->page->Find("challenge")->Corners()[1].y, page->viewport->Corners()[1].y, 1);
}

TEST_F(ScrollingPage, TaskCanStillBeReachedAfterWideningTheWindow) {
  app.Resize(768, 1024);
  Open({.title = "Long", .layouts = {Spacer(1700), Probe(), Section("challenge")}});
  app.Resize(1280, 727);
  app.Settle();
  EXPECT_TRUE(ScrollTo(app, *page, *Nth<ProbeElement>()->object));
}

TEST_F(ScrollingPage, ToolboxSwitchesToTheTouchedTaskAndOnlyScrollsWhenTheFingerLifts) {
  ConceptData lesson = LessonOf("choice: Still open? | 1 | 2");
  lesson.layouts = {LastLayoutOf(lesson), Probe(), Probe(), Spacer(1500), Section("break")};
  Open(lesson);
  const Ref<ProbeElement> upper = Nth<ProbeElement>(0);
  const Ref<ProbeElement> lower = Nth<ProbeElement>(1);
  const Vec2 position = lower->object->Position();
  app.Press(Vec2(position.x, lower->object->Corners()[1].y - 4));
  app.Wait(1);
  EXPECT_EQ(lower->object->Position(), position);
  EXPECT_EQ(page->toolbox->currentElement, lower.Get());

  app.Release();
  app.Wait(1);
  EXPECT_GT(lower->object->Position().y, position.y);
  app.Tap(page->toolbox->gradeButton);
  EXPECT_EQ(upper->checks, 0);
  EXPECT_EQ(lower->checks, 1);
}

TEST_F(ScrollingPage, ToolboxDoesntRiseUnderAFingerDuringATap) {
  for (bool closesDuringTap : {false, true}) {  // true if the help menu, with the page in it, closes during the tap
    Open({.title = "Low", .layouts = {Spacer(900), Probe(), Spacer(1500), Section("break")}});
    const SceneObject& task = *Nth<ProbeElement>()->object;
    page->scrollView->SetVerticalPosition(page->ScrollPositionForTop(page->PageY(task) + 1000));
    app.Settle();
    page->toolbox->SlideOut();
    app.Settle();

    app.Press(task);
    app.Wait(1);
    EXPECT_TRUE(Input::TopmostObjectAt(task.CanvasCentre())->IsInSubtreeOf(task));
    if (closesDuringTap) page->object->SetActive(false);
    app.Release();
    app.Settle();

    page->object->SetActive(true);
    app.Settle();
    EXPECT_EQ(page->toolbox->object->AnchoredPosition().y, 0) << closesDuringTap;
  }
}

// A touched task first scrolls into view if its bottom edge is hidden. Until it has, the toolbox could still serve the
// task above.
TEST_F(ScrollingPage, CheckMarksTheTouchedTaskEvenIfPressedQuickly) {
  CDLayout tall = Probe();
  tall.height = 440;
  tall.frames.at(0).elements.at(0).height = 400;
  Open({.title = "Quick", .layouts = {Spacer(900), Probe(), tall, Spacer(1500), Section("break")}});
  const Ref<ProbeElement> upper = Nth<ProbeElement>(0);
  const Ref<ProbeElement> lower = Nth<ProbeElement>(1);
  constexpr float visibleBelowItsCentre = 180;  // of 200
  const float bottomOfView = page->PageY(*lower->object) - visibleBelowItsCentre;
  page->scrollView->SetVerticalPosition(page->ScrollPositionForTop(bottomOfView + page->viewport->Height()));
  app.Settle();

  const Vec2 aboveToolbox = lower->object->CanvasCentre() + Vec2(0, 100);
  app.TapAt(aboveToolbox);
  app.Wait(0.1);
  app.TapAt(page->toolbox->gradeButton->object->CanvasCentre());
  app.Wait(1);
  EXPECT_EQ(upper->checks, 0);
  EXPECT_EQ(lower->checks, 1);
}

TEST_F(ScrollingPage, QuickTapDoesntHitWhatScrollsUnderTheFinger) {
  ConceptData lesson = LessonOf("choice: Still open? | 1 | 2");
  lesson.layouts = {LastLayoutOf(lesson), Probe(), Probe(), Probe(), Spacer(1500), Section("break")};
  Open(lesson);
  const Ref<ProbeElement> tapped = Nth<ProbeElement>(1);
  const Ref<ProbeElement> next = Nth<ProbeElement>(2);
  app.TapAt(Vec2(tapped->object->Position().x, tapped->object->Corners()[1].y - 4));
  for (double pause : {0.4, 0.3}) {  // first while the page is still gliding, then just after it has stopped
    app.Wait(pause);
    app.TapAt(next->object->CanvasCentre());
  }
  app.Wait(1);
  EXPECT_EQ(page->toolbox->currentElement, tapped.Get());
}

// The right word in a cell earns a star without Check being pressed.
TEST_F(ScrollingPage, ToolboxSwitchesToTheTableBelowAFinishedTask) {
  const ConceptData lesson = LessonOf("your turn\ntable: Fill it.\n  ?1 | ?2");
  CDLayout table = *std::ranges::find(lesson.layouts, std::string("table"), &CDLayout::type);
  for (CDFrame& cell : table.tableCellFrames) {
    cell.elements.at(0).type = ConceptConstants::elementDropdown;
    cell.elements.at(0).dropdownOptions = {"1", "2"};
  }
  Open({.title = "Table", .layouts = {Probe(), table, Spacer(1500), Section("break")}});
  Tap(Nth<ProbeElement>());
  SolveProbe();
  const Ref<DropDown> dropdown = Nth<CEDropdown>()->dropdown;
  const bool isRightOptionFirst = dropdown->Options().at(0).text == "1";
  dropdown->Choose(isRightOptionFirst ? 0 : 1);
  app.Settle();
  EXPECT_EQ(page->TotalStars, 2);
  EXPECT_EQ(page->toolbox->currentElement, Nth<CETable>().Get());
}

TEST_F(ScrollingPage, ElementsStayInsideTheirFrames) {
  // The frame is 1200 wide and 240 high, and the element 201 by 201, one more than in its record. Its position is
  // relative to the frame's centre.
  Open({.title = "Places", .layouts = {Probe({.x = 10, .y = 1000})}});
  Ref<Element> element = Nth<ProbeElement>();
  EXPECT_EQ(element->Height(), 201);
  EXPECT_EQ(element->X(), 10);
  EXPECT_EQ(element->Y(), 20);

  element->SetX(-5000);
  EXPECT_EQ(element->X(), -500);
}

TEST_F(ScrollingPage, ElementsCanTurnMoreThanOnce) {
  Open({.title = "Turned", .layouts = {Probe()}});
  Nth<ProbeElement>()->SetRotation(370);
  EXPECT_NEAR(Nth<ProbeElement>()->Rotation(), 10, 0.01);
}

TEST_F(ScrollingPage, HighlightsAreWhereTheirLinesAre) {
  OpenLesson("point: 4 tens, 3 ones. | tens | ones\nForty.\nLeft.\nbeside Right.");
  const std::pair<const char*, std::string> coloursAndLines[] = {{"blue", "Forty."},    // the line for "tens"
                                                                 {"orange", "Left."}};  // the line for "ones"
  const auto lines = page->page->GetAllInSubtree<CEText>();
  for (const auto& [colour, text] : coloursAndLines) {
    const auto line = std::ranges::find(lines, text, [](const Ref<CEText>& line) { return line->record.text; });
    const Ref<SceneObject> highlight = page->highlights->Find(colour)->Child(0);
    EXPECT_LT(Distance(highlight->Position(), (*line)->object->Position()), 2) << colour;
  }
}

TEST_F(ScrollingPage, SpokenTextHasNoMarkupButKeepsMathsSigns) {
  OpenLesson("Words.\n  set spokenText: <b>3</b> < 5 and 7 > __");
  EXPECT_EQ(Nth<CEText>()->speaker->content, "3 < 5 and 7 > ");
}

TEST_F(ScrollingPage, LeavingAsksFirstAndLosesTheStars) {
  OpenLesson(twoSections);
  Answer(0, 0);
  for (bool leaves : {false, true}) {
    app.Tap("menuButton");
    app.Tap("exitButton");
    app.Settle();
    app.Tap(leaves ? page->confirmationPopup->primaryButton : page->confirmationPopup->secondaryButton);
    app.Settle();
    if (!leaves) Answer(1, 0);
  }
  EXPECT_EQ(Scenes::Active(), "MainMenu");
  EXPECT_EQ(SceneParameters::conceptStars, 0);
}

TEST_F(ScrollingPage, MenuOffersNoReportIfThereAreNoAccounts) {
  OpenLesson(twoSections);
  for (const bool hasAccounts : {true, false}) {
    Deployment::Get().hasAccounts = hasAccounts;
    Tap("menuButton");
    EXPECT_EQ(app.Find("reportButton")->IsActive(), hasAccounts);
    page->menuPanel->SetActive(false);
  }
  Deployment::Get().hasAccounts = true;
}

TEST_F(ScrollingPage, DamagedDocumentLeadsStraightToTheQuestions) {
  Load(R"({"title":"Cut","layouts":[{"ty)");
  app.Settle();
  app.ExpectError("concept 9000 is damaged");
  EXPECT_EQ(Scenes::Active(), "Questions");
}

// Swaps the types of layouts and elements, and moves the cells of tables to random columns.
static void Scramble(ConceptData& lesson) {
  std::vector<CDElement*> elements;
  for (CDLayout& layout : lesson.layouts) {
    for (CDFrame& frame : layout.frames) {
      for (CDElement& element : frame.elements) elements.push_back(&element);
    }
    for (CDFrame& cell : layout.tableCellFrames) cell.columnIndex = Random::Whole(-2, 12);
  }

  for (CDElement* element : elements) {
    CDElement& other = *elements[Random::Whole(0, elements.size())];
    std::swap(element->type, other.type);
  }
  for (CDLayout& layout : lesson.layouts) {
    CDLayout& other = lesson.layouts[Random::Whole(0, lesson.layouts.size())];
    std::swap(layout.type, other.type);
  }
}

TEST_F(ScrollingPage, SurvivesScrambledSamples) {
  Random::Seed(7);
  for (const ListedLesson& listed : LessonPlayer::AllLessons()) {
    if (!listed.IsSample() || listed.form != "scrolling") continue;
    SCOPED_TRACE(listed.name);
    auto lesson = FromJson<ConceptData>(Json::Parse(Util::LoadConcept("scrolling", listed.id).text));
    Scramble(lesson);
    Open(lesson);
  }
}

TEST_F(ScrollingPage, HelpMenuShowsAllSectionsAtOnce) {
  page->isHelpMenu = true;
  OpenLesson(twoSections);
  EXPECT_EQ(page->page->GetAllInSubtree<Layout>(true).size(), page->conceptData.layouts.size());
  EXPECT_TRUE(ScrollTo(app, *page, *page->footer));
}

TEST_F(ScrollingPage, HelpMenuReloadsALessonThatWasInterrupted) {
  const auto shippedLessons = LessonPlayer::AllLessons();
  const ListedLesson& evens = *std::ranges::find(shippedLessons, "evens", &ListedLesson::name);
  page->isHelpMenu = true;
  Load(ToJson(LessonOf(twoSections)).Write());
  page->LoadConcept(evens.id);
  app.Frame();
  page->object->SetActive(false);
  app.Wait(1);
  page->object->SetActive(true);
  ASSERT_TRUE(WaitForLesson(app));
  EXPECT_EQ(page->conceptData.title, "Odd and even numbers");
  EXPECT_EQ(page->page->GetAllInSubtree<Layout>(true).size(), page->conceptData.layouts.size());
}

TEST_F(ScrollingPage, RightAnswerInTheHelpMenuHidesTheMessageAboutTheMistake) {
  page->isHelpMenu = true;
  OpenLesson(twoSections);
  Answer(0, 1);
  EXPECT_TRUE(page->responseArea->object->IsActive());
  Answer(0, 0);
  EXPECT_FALSE(page->responseArea->object->IsActive());
}

TEST_F(ScrollingPage, HelpMenuSaysIfThereIsNoLesson) {
  page->isHelpMenu = true;
  page->LoadConcept(8999);  // no lesson has this ID
  app.Settle();
  EXPECT_TRUE(page->noLessonMessage->IsActive());
  EXPECT_EQ(Scenes::Active(), "ScrollingConceptExplanation");
}

TEST(ScrollingFormulas, FractionsAndSignsSurviveConversionToLatexAndBack) {
  const std::string formula = ScrollingConceptManager::FormatAsLatex("3 / 4 of $5 is 75%");
  EXPECT_EQ(formula, R"(\(\cfrac {3}{4}\) of \$5 is 75\%)");
  EXPECT_EQ(ScrollingConceptManager::FormatAsPlainText(formula), "3/4 of $5 is 75%");
}
