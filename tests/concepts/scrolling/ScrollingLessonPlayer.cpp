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
      auto isIt = [&](const Ref<Element>& element) { return element->record.type == record.type; };
      EXPECT_TRUE(std::ranges::any_of(frame->content, isIt)) << "no element for " << record.type;
    }
  }
}

void ExpectClip(const std::string& spoken) {
  if (auto key = ConceptAudio::GetKey(spoken, "eng"))
    EXPECT_TRUE(LessonPlayer::HasClip("CEA/KelvraCreator/" + *key)) << "no clip says: " << spoken;
}

void ExpectHintMedia(const std::vector<HintStep>& steps) {
  for (size_t first = 0; first < steps.size(); first += 2) {
    std::vector<std::string> spoken;
    for (size_t i = first; i < std::min(first + 2, steps.size()); i++) {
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
    ExpectHintMedia(element->Hint());
    for (const std::string& name :
         {record.type == "image" ? record.imageName : "", record.tileCounterImageName, record.unsortedCounterImageName,
          record.startingCounterImageName, record.surplusCounterImageName})
      EXPECT_TRUE(name.empty() || AssetManager::GetConceptSprite(name)) << "no picture " << name;
  }
}

void ExpectTextsFit(const ScrollingConceptManager& page) {
  constexpr float slack = 4;
  for (const Ref<CEText>& element : page.page->GetAllInSubtree<CEText>()) {
    const SceneObject &letters = *element->text->object, &frame = *element->Parent()->object;
    const Rect bounds = element->text->TextBounds(), room = frame.LocalRect();
    const Vec2 low = letters.ConvertPointTo(frame, bounds.Position()),
               high = letters.ConvertPointTo(frame, bounds.Position() + bounds.Size());
    EXPECT_TRUE(low.x >= room.Left() - slack && high.x <= room.Right() + slack && low.y >= room.Bottom() - slack &&
                high.y <= room.Top() + slack)
        << "overflows its frame: " << element->record.text;
  }
}

void PlayTask(const LessonPlay& play, ScrollingConceptManager& page, Layout& layout, Ref<Element> element) {
  const std::string type = element ? element->Type() : layout.Type();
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
  const int stars = page.TotalStars, firstAttempts = page.StarsOnFirstAttempt;
  const bool wasWrong = play.makesMistakes && player->AnswerWrong();
  play.app.Settle();
  EXPECT_FALSE(element ? element->markedCorrect : layout.markedCorrect)
      << "the task is marked right before the child has answered";
  player->AnswerRight();
  play.app.Settle();
  EXPECT_TRUE(element ? element->markedCorrect : layout.markedCorrect) << "the right answer isn't accepted";
  EXPECT_EQ(page.StarsOnFirstAttempt - firstAttempts < page.TotalStars - stars, wasWrong)
      << "the mistake is not counted";
}

void PlayTasks(const LessonPlay& play, ScrollingConceptManager& page, Layout& layout) {
  if (layout.IsMultipleChoice() || layout.IsToolboxTask()) return PlayTask(play, page, layout, {});
  for (const Ref<Frame>& frame : layout.frames) {
    for (const Ref<Element>& element : frame->content) {
      auto parts = element->object->GetAllInSubtree<Element>();
      if (std::ranges::any_of(parts, [](const Ref<Element>& part) { return part->IsTask(); }))
        PlayTask(play, page, layout, element);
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
