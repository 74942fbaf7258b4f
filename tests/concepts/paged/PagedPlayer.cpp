// Plays a paged lesson with the answers from its document, and checks every page.
#include <gtest/gtest.h>

#include "concepts/ConceptAudio.h"
#include "concepts/LessonPlayer.h"
#include "concepts/paged/PagedChild.h"
#include "concepts/paged/PreExerciseManager.h"
#include "concepts/paged/TagLists.h"
#include "concepts/paged/elements/ACUINumberline.h"
#include "core/Util.h"
#include "engine/input/Pointer.h"
#include "engine/objects/Stage.h"
#include "state/SceneParameters.h"

namespace paged {
namespace {

using namespace CEStructures;

// --- Checks

Rect BoxOnPage(const SceneObject& part, const SceneObject& page) {
  const Rect own = part.LocalRect();
  const Vec2 a = part.ConvertPointTo(page, own.Position()), b = part.ConvertPointTo(page, own.Position() + own.Size());
  return Rect::FromEdges(std::min(a.x, b.x), std::min(a.y, b.y), std::max(a.x, b.x), std::max(a.y, b.y));
}

bool LiesWithin(const Rect& inner, const Rect& outer) {
  return inner.Left() >= outer.Left() - 2 && inner.Right() <= outer.Right() + 2 &&
         inner.Bottom() >= outer.Bottom() - 2 && inner.Top() <= outer.Top() + 2;
}

// Elements may only overlap if the lower one is a box that contains all of the upper one.
void CheckPlaces(SceneObject& page) {
  using enum ConceptElement::Kind;
  struct Placed {
    std::string name;
    Rect box;
    bool isBox;
  };
  std::vector<Placed> placed;
  for (const Ref<ConceptElement>& element : page.GetAllInSubtree<ConceptElement>(true)) {
    EXPECT_TRUE(element->object->ActiveSelf()) << "the picture of " << element->object->name << " is missing";
    if (!element->IsVisible() || element->type == Line) continue;
    placed.push_back(
        {element->object->name, BoxOnPage(*element->object, page), element->type == Box || element->type == Linking});
    for (const Ref<ACUIJigsaw>& piece : element->object->GetAllInSubtree<ACUIJigsaw>())
      placed.push_back({"piece " + piece->object->name, BoxOnPage(*piece->object, page), false});
  }
  for (auto upper = placed.begin(); upper != placed.end(); ++upper) {
    EXPECT_TRUE(LiesWithin(upper->box, {-600, -300, 1200, 600})) << upper->name << " is partly off the page";
    const Rect core{upper->box.x + 2, upper->box.y + 2, upper->box.width - 4, upper->box.height - 4};
    for (auto lower = placed.begin(); lower != upper; ++lower) {
      EXPECT_TRUE(!core.Overlaps(lower->box) || (lower->isBox && LiesWithin(upper->box, lower->box)))
          << upper->name << " overlaps " << lower->name;
    }
  }
}

void CheckClips(const std::vector<std::string>& keys) {
  for (const std::string& key : keys) {
    if (key.starts_with("@Audio/"))
      EXPECT_TRUE(Assets::Has(Assets::Kind::Sound, key.substr(1)) &&
                  Assets::Has(Assets::Kind::Sound, "CEA/" + key.substr(7)))
          << key;
    else EXPECT_TRUE(LessonPlayer::HasClip("CEA/" + Chars::ReplaceAll(key, ".mp3", ""))) << "no clip " << key;
  }
}

// --- Playing

class PagePlayer {
 public:
  PagePlayer(const LessonPlay& play, const Ref<PagedConceptManager>& lesson)
      : child(play.app, lesson), errs(play.makesMistakes) {}

  int mistakes = 0;

  void Play(const ACDPage& page) {
    for (size_t i = 0; i < page.pickerWheels.size(); ++i) Play(page.pickerWheels[i], Name("PW", i));
    for (size_t i = 0; i < page.jigsaws.size(); ++i) Play(page.jigsaws[i], Name("Jigsaw", i));
    for (size_t i = 0; i < page.numberlines.size(); ++i) Play(page.numberlines[i], Name("Numberline", i));
    PlayBoxes(page.boxes);
    PlayLinkings(page.linkings);
  }

 private:
  PagedChild child;
  bool errs;

  static std::string Name(const char* kind, size_t index) { return kind + std::to_string(index + 1); }
  bool Errs() {
    mistakes += errs;
    return errs;
  }

  void PlayBoxes(const std::vector<ACDBox>& boxes) {
    auto firstWith = [&](const char* tag) {
      return size_t(std::ranges::find_if(boxes, [&](const ACDBox& box) { return box.eventTag.starts_with(tag); }) -
                    boxes.begin());
    };
    if (firstWith("incorrect") < boxes.size() && Errs()) child.Touch(Name("Box", firstWith("incorrect")));
    for (size_t i = 0; i < boxes.size(); ++i)
      if (boxes[i].eventTag.starts_with("star") || boxes[i].eventTag.starts_with("tap")) child.Touch(Name("Box", i));
  }

  void Play(const ACDPickerWheel& wheel, const std::string& name) {
    if (Errs()) child.Pick(name, SplitList(wheel.wrongOptions).back());
    child.Pick(name, SplitList(wheel.rightOptions)[0]);
  }

  // Places the pieces from left to right, each in its own position.
  void Play(const ACDJigsaw& jigsaw, const std::string& name) {
    const std::vector<std::string> row = SplitList(jigsaw.jigsaws);
    std::vector<std::string> misfits = SplitList(jigsaw.wrongJigsaws);
    std::ranges::copy_if(row, std::back_inserter(misfits),
                         [&](auto& label) { return label != row.front() && label != row.back(); });
    if (!misfits.empty() && Errs()) child.Drop(child.FreePiece(name, misfits[0]), 0);
    float x = 0;
    for (const std::string& label : row) {
      const auto piece = child.FreePiece(name, label);
      child.Drop(piece, x);
      x += piece->object->Width();
    }
  }

  void Play(const ACDNumberline& numbers, const std::string& name) {
    const std::vector<std::string> right = SplitList(numbers.correctNumbers, ",");
    const auto tiles = child.Element(name)->GetAllInSubtree<ACUINumberline>();
    const auto wrong =
        std::ranges::find_if(tiles, [&](auto& tile) { return !std::ranges::count(right, tile->Number()); });
    if (wrong != tiles.end() && Errs()) child.TapTile(name, (*wrong)->Number());
    for (const std::string& number : right) child.TapTile(name, number);
  }

  void PlayLinkings(const std::vector<ACDLinking>& boxes) {
    for (size_t i = 1; i < boxes.size(); ++i) {
      if (boxes[i].rightEventTag == boxes[0].rightEventTag) continue;
      if (Errs()) child.Link(Name("Linking", 0), Name("Linking", i));
      break;
    }
    for (size_t i = 0; i < boxes.size(); ++i)
      for (size_t k = i + 1; k < boxes.size(); ++k)
        if (boxes[i].rightEventTag == boxes[k].rightEventTag) child.Link(Name("Linking", i), Name("Linking", k));
  }
};

void PlayPagedLesson(const LessonPlay& play) {
  const auto screen = Stage::Scene().GetInSubtree<PreExerciseManager>();
  const auto lesson = screen->conceptManager;
  for (int i = 0; i < 50 && lesson->canvas->Opacity() == 0; ++i) play.app.Settle();
  ASSERT_GT(lesson->PageCount(), 0);
  const auto document = FromJson<Explanation>(Json::Parse(Util::LoadConcept("paged", SceneParameters::conceptId).text));
  for (const CEEvent& event : lesson->events) CheckClips(event.spokenTextKeys);

  PagePlayer player(play, lesson);
  for (int number = 0; number < int(document.pages.size()); ++number) {
    SCOPED_TRACE("page " + std::to_string(number + 1));
    ASSERT_EQ(lesson->PageIndex(), number);
    CheckPlaces(*lesson->currentPage);
    for (const Ref<ConceptElement>& element : lesson->currentPage->GetAllInSubtree<ConceptElement>())
      CheckClips(element->AudioKeys());
    const bool wasOpen = screen->nextButton->Interactable();
    const int starsBefore = screen->StarsEarned();
    player.Play(document.pages[number]);
    EXPECT_EQ(wasOpen, screen->StarsEarned() == starsBefore)
        << "the child must stay on a page exactly if it has a star to earn";
    play.app.Tap(screen->nextButton);
    while (Input::IgnoresPressAt({})) play.app.Settle();  // the button ignores a quick second tap
    play.app.Frame();
  }
  const int stars = int(std::ranges::count_if(document.events, &CEEvent::earnStar));
  EXPECT_EQ(SceneParameters::conceptStars, stars);
  EXPECT_EQ(SceneParameters::conceptMaxStars, stars);
  EXPECT_EQ(SceneParameters::conceptStarsOnFirstAttempt, stars - player.mistakes);
}
LESSON_PLAYER("ConceptExplanation", PlayPagedLesson)

}  // namespace
}  // namespace paged
