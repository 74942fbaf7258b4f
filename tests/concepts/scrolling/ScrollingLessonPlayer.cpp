// Checks a scrolling lesson, and plays its tasks from top to bottom.
#include <gtest/gtest.h>

#include "concepts/ConceptAudio.h"
#include "concepts/LessonPlayer.h"
#include "concepts/elements/text/CEText.h"
#include "concepts/scrolling/Kinds.h"
#include "concepts/scrolling/TaskPlayer.h"
#include "core/content/AssetManager.h"

namespace ScrollingLessonPlayer {

void ExpectAllBuilt(const ScrollingConceptManager& page) {
  for (const CDLayout& record : page.conceptData.layouts)
    EXPECT_TRUE(ConceptTemplates::Of(record)) << "no layout for " << record.type;
  for (const Ref<Layout>& layout : page.page->GetAllInSubtree<Layout>()) {
    EXPECT_GE(layout->frames.size(), layout->record.frames.size()) << layout->Type();
    EXPECT_EQ(layout->tableCellFrames.size(), layout->record.tableCellFrames.size());
  }
  for (const Ref<Frame>& frame : page.page->GetAllInSubtree<Frame>()) {
    for (const CDElement& record : frame->record.elements) {
      auto hasType = [&](const Ref<Element>& element) { return element->record.type == record.type; };
      EXPECT_TRUE(std::ranges::any_of(frame->content, hasType)) << "no element for " << record.type;
    }
  }
}

void ExpectClip(const std::string& spoken) {
  const std::optional<std::string> key = ConceptAudio::GetKey(spoken, "eng");
  if (!key) return;  // there's nothing to say
  EXPECT_TRUE(LessonPlayer::HasClip("CEA/KelvraCreator/" + *key)) << "no clip says: " << spoken;
}

// A hint shows two steps per page, and one clip reads the whole page.
void ExpectHintMedia(const std::vector<HintStep>& steps) {
  constexpr size_t stepsPerPage = 2;
  for (size_t first = 0; first < steps.size(); first += stepsPerPage) {
    std::vector<std::string> spoken;
    for (size_t i = first; i < std::min(first + stepsPerPage, steps.size()); i++) {
      if (steps[i].kind == "text") spoken.push_back(steps[i].speech);
      else EXPECT_TRUE(Assets::Has("Scrolling/" + Culture::Invariant().Lower(steps[i].content))) << steps[i].content;
    }
    ExpectClip(Chars::Join(spoken, ", "));
  }
}

void ExpectMedia(const ScrollingConceptManager& page) {
  for (const Ref<TextSpeaker>& speaker : page.page->GetAllInSubtree<TextSpeaker>()) ExpectClip(speaker->content);
  for (const Ref<Element>& element : page.page->GetAllInSubtree<Element>()) {
    const CDElement& record = element->record;
    for (const bool withAnswer : {false, true}) ExpectHintMedia(HintStepsOf(record, withAnswer));
    std::vector<std::string> pictures = {record.tileCounterImageName, record.unsortedCounterImageName,
                                         record.startingCounterImageName, record.surplusCounterImageName};
    if (record.type == "image") pictures.push_back(record.imageName);
    for (const std::string& name : pictures)
      EXPECT_TRUE(name.empty() || AssetManager::GetConceptSprite(name)) << "no picture " << name;
  }
}

void ExpectTextsFit(const ScrollingConceptManager& page) {
  constexpr float slack = 4;
  for (const Ref<CEText>& element : page.page->GetAllInSubtree<CEText>()) {
    const SceneObject& label = *element->text->object;
    const SceneObject& frame = *element->Parent()->object;
    const Rect text = element->text->TextBounds();
    const Vec2 bottomLeft = label.ConvertPointTo(frame, text.Position());
    const Vec2 topRight = label.ConvertPointTo(frame, text.Position() + text.Size());

    const Rect room = frame.LocalRect();
    const bool fitsAcross = bottomLeft.x >= room.Left() - slack && topRight.x <= room.Right() + slack;
    const bool fitsDown = bottomLeft.y >= room.Bottom() - slack && topRight.y <= room.Top() + slack;
    EXPECT_TRUE(fitsAcross && fitsDown) << "overflows its frame: " << element->record.text;
  }
}

void PlayTask(const LessonPlay& play, ScrollingConceptManager& page, Layout& layout, Ref<Element> element) {
  const std::string type = element ? element->Type() : layout.Type();
  auto isSolved = [&] { return element ? element->markedCorrect : layout.markedCorrect; };
  SCOPED_TRACE(fmt::format("{} in row {}", type, layout.object->SiblingIndex() - 1));

  std::unique_ptr<TaskPlayer> player = TaskPlayer::Of(type);
  ASSERT_TRUE(player) << "it has no player";
  player->app = &play.app;
  player->tapsTwice = play.tapsTwice;
  player->page = &page;
  player->layout = &layout;
  player->element = element;

  if (page.toolbox->IsNextButtonVisible()) {
    play.app.Tap(page.toolbox->nextButton);
    play.app.Settle();
  }
  ASSERT_TRUE(ScrollTo(play.app, page, element ? *element->object : *layout.object)) << "the task can't be scrolled to";

  const int totalBefore = page.TotalStars;
  const int firstAttemptsBefore = page.StarsOnFirstAttempt;
  const bool wasWrong = play.makesMistakes && player->AnswerWrong();
  play.app.Settle();
  EXPECT_FALSE(isSolved()) << "the task is marked right before the child has answered";
  player->AnswerRight();
  play.app.Settle();
  EXPECT_TRUE(isSolved()) << "the right answer isn't accepted";

  const int newStars = page.TotalStars - totalBefore;
  const int newStarsOnFirstAttempt = page.StarsOnFirstAttempt - firstAttemptsBefore;
  EXPECT_EQ(newStarsOnFirstAttempt < newStars, wasWrong) << "the mistake is not counted";
}

void PlayTasks(const LessonPlay& play, ScrollingConceptManager& page, Layout& layout) {
  if (layout.IsMultipleChoice() || layout.IsToolboxTask()) return PlayTask(play, page, layout, {});
  for (const Ref<Frame>& frame : layout.frames) {
    for (const Ref<Element>& element : frame->content) {
      const auto elements = element->object->GetAllInSubtree<Element>();  // a sentence or table also has its boxes
      const bool hasTask = std::ranges::any_of(elements, [](const Ref<Element>& inner) { return inner->IsTask(); });
      if (hasTask) PlayTask(play, page, layout, element);
    }
  }
}

void PlayScrollingLesson(const LessonPlay& play) {
  Ref<ScrollingConceptManager> page = WaitForLesson(play.app);
  ASSERT_TRUE(page) << "the lesson doesn't load";
  ExpectAllBuilt(*page);
  ExpectMedia(*page);
  ExpectTextsFit(*page);
  for (const Ref<Layout>& layout : page->page->GetAllInSubtree<Layout>()) PlayTasks(play, *page, *layout);
  EXPECT_EQ(page->TotalStars, page->ConceptStars);

  ASSERT_TRUE(ScrollTo(play.app, *page, *page->loadQuestionsButton->object))
      << "the end of the lesson can't be scrolled to";
  play.app.Tap(page->loadQuestionsButton);
}
LESSON_PLAYER("ScrollingConceptExplanation", PlayScrollingLesson)

}  // namespace ScrollingLessonPlayer
