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

constexpr float slack = 2;  // elements may overlap by this much

struct ShownElement {
  std::string name;
  Rect bounds;      // on the page
  bool canContain;  // other elements can be inside it
};

Rect BoundsOnPage(const SceneObject& object, const SceneObject& page) {
  const Rect own = object.LocalRect();
  const Vec2 a = object.ConvertPointTo(page, own.Position());
  const Vec2 b = object.ConvertPointTo(page, own.Position() + own.Size());
  return Rect::FromEdges(std::min(a.x, b.x), std::min(a.y, b.y), std::max(a.x, b.x), std::max(a.y, b.y));
}

bool IsInside(const Rect& inner, const Rect& outer) {
  return inner.Left() >= outer.Left() - slack && inner.Right() <= outer.Right() + slack &&
         inner.Bottom() >= outer.Bottom() - slack && inner.Top() <= outer.Top() + slack;
}

// Returns the elements in the order in which they're drawn.
std::vector<ShownElement> ShownElements(SceneObject& page) {
  using enum ConceptElement::Kind;
  std::vector<ShownElement> shown;
  for (const Ref<ConceptElement>& element : page.GetAllInSubtree<ConceptElement>(true)) {
    EXPECT_TRUE(element->object->ActiveSelf()) << "the picture of " << element->object->name << " is missing";
    if (!element->IsVisible() || element->type == Line) continue;
    const bool canContain = element->type == Box || element->type == Linking;
    shown.push_back({element->object->name, BoundsOnPage(*element->object, page), canContain});
    for (const Ref<ACUIJigsaw>& piece : element->object->GetAllInSubtree<ACUIJigsaw>())
      shown.push_back({"piece " + piece->object->name, BoundsOnPage(*piece->object, page), false});
  }
  return shown;
}

// Elements may only overlap if the lower one is a box that contains all of the upper one.
void CheckPositions(SceneObject& page) {
  constexpr Rect wholePage = {-600, -300, 1200, 600};
  const std::vector<ShownElement> shown = ShownElements(page);
  for (auto upper = shown.begin(); upper != shown.end(); ++upper) {
    const Rect& bounds = upper->bounds;
    EXPECT_TRUE(IsInside(bounds, wholePage)) << upper->name << " is partly off the page";

    const Rect core = {bounds.x + slack, bounds.y + slack, bounds.width - 2 * slack, bounds.height - 2 * slack};
    for (auto lower = shown.begin(); lower != upper; ++lower) {
      const bool isContained = lower->canContain && IsInside(bounds, lower->bounds);
      EXPECT_TRUE(isContained || !core.Overlaps(lower->bounds)) << upper->name << " overlaps " << lower->name;
    }
  }
}

// Checks that every key has its clip. A key such as "@Audio/Clap" is a sound, which is packaged in two places.
void CheckClips(const std::vector<std::string>& keys) {
  constexpr std::string_view soundPrefix = "@Audio/";
  for (const std::string& key : keys) {
    if (key.starts_with(soundPrefix)) {
      EXPECT_TRUE(Assets::Has(Assets::Kind::Sound, key.substr(1))) << key;
      EXPECT_TRUE(Assets::Has(Assets::Kind::Sound, "CEA/" + key.substr(soundPrefix.size()))) << key;
    } else {
      EXPECT_TRUE(LessonPlayer::HasClip("CEA/" + Chars::ReplaceAll(key, ".mp3", ""))) << "no clip " << key;
    }
  }
}

// --- Playing

class PagePlayer {
 public:
  PagePlayer(const LessonPlay& play, const Ref<PagedConceptManager>& lesson)
      : child(play.app, lesson), makesMistakes(play.makesMistakes) {}

  int mistakeCount = 0;

  void Play(const ACDPage& page) {
    for (size_t i = 0; i < page.pickerWheels.size(); ++i) Play(page.pickerWheels[i], Name("PW", i));
    for (size_t i = 0; i < page.jigsaws.size(); ++i) Play(page.jigsaws[i], Name("Jigsaw", i));
    for (size_t i = 0; i < page.numberlines.size(); ++i) Play(page.numberlines[i], Name("Numberline", i));
    PlayBoxes(page.boxes);
    PlayLinkings(page.linkings);
  }

 private:
  PagedChild child;
  const bool makesMistakes;

  static std::string Name(const char* kind, size_t index) { return kind + std::to_string(index + 1); }

  void PlayBoxes(const std::vector<ACDBox>& boxes) {
    auto isWrong = [](const ACDBox& box) { return box.eventTag.starts_with("incorrect"); };
    const auto wrongBox = std::ranges::find_if(boxes, isWrong);
    if (makesMistakes && wrongBox != boxes.end()) {
      ++mistakeCount;
      child.Touch(Name("Box", wrongBox - boxes.begin()));
    }
    for (size_t i = 0; i < boxes.size(); ++i) {
      const std::string& tag = boxes[i].eventTag;
      if (tag.starts_with("star") || tag.starts_with("tap")) child.Touch(Name("Box", i));
    }
  }

  void Play(const ACDPickerWheel& wheel, const std::string& name) {
    if (makesMistakes) {
      ++mistakeCount;
      child.Pick(name, SplitList(wheel.wrongOptions).back());
    }
    child.Pick(name, SplitList(wheel.rightOptions)[0]);
  }

  // Places the pieces from left to right, each in its own position.
  void Play(const ACDJigsaw& jigsaw, const std::string& name) {
    const std::vector<std::string> row = SplitList(jigsaw.jigsaws);
    // The child can begin with the first or the last piece. Any other is a mistake.
    std::vector<std::string> misfits = SplitList(jigsaw.wrongJigsaws);
    std::ranges::copy_if(row, std::back_inserter(misfits),
                         [&](const std::string& label) { return label != row.front() && label != row.back(); });
    if (makesMistakes && !misfits.empty()) {
      ++mistakeCount;
      child.Drop(child.FreePiece(name, misfits[0]), 0);
    }

    float x = 0;
    for (const std::string& label : row) {
      const auto piece = child.FreePiece(name, label);
      child.Drop(piece, x);
      x += piece->object->Width();
    }
  }

  void Play(const ACDNumberline& numbers, const std::string& name) {
    const std::vector<std::string> rightNumbers = SplitList(numbers.correctNumbers, ",");
    auto isWrong = [&](const Ref<ACUINumberline>& tile) {
      return std::ranges::count(rightNumbers, tile->Number()) == 0;
    };
    const auto tiles = child.Element(name)->GetAllInSubtree<ACUINumberline>();
    const auto wrongTile = std::ranges::find_if(tiles, isWrong);
    if (makesMistakes && wrongTile != tiles.end()) {
      ++mistakeCount;
      child.TapTile(name, (*wrongTile)->Number());
    }
    for (const std::string& number : rightNumbers) child.TapTile(name, number);
  }

  void PlayLinkings(const std::vector<ACDLinking>& boxes) {
    auto belongTogether = [&](size_t a, size_t b) { return boxes[a].rightEventTag == boxes[b].rightEventTag; };
    size_t wrongPartner = 1;  // for the first box
    while (wrongPartner < boxes.size() && belongTogether(0, wrongPartner)) ++wrongPartner;
    if (makesMistakes && wrongPartner < boxes.size()) {
      ++mistakeCount;
      child.Link(Name("Linking", 0), Name("Linking", wrongPartner));
    }

    for (size_t from = 0; from < boxes.size(); ++from) {
      for (size_t to = from + 1; to < boxes.size(); ++to)
        if (belongTogether(from, to)) child.Link(Name("Linking", from), Name("Linking", to));
    }
  }
};

void PlayPagedLesson(const LessonPlay& play) {
  const auto screen = Stage::Scene().GetInSubtree<PreExerciseManager>();
  const auto lesson = screen->conceptManager;
  for (int waits = 0; waits < 50 && lesson->canvas->Opacity() == 0; ++waits) play.app.Settle();
  ASSERT_GT(lesson->PageCount(), 0);
  const auto document = FromJson<Explanation>(Json::Parse(Util::LoadConcept("paged", SceneParameters::conceptId).text));
  for (const CEEvent& event : lesson->events) CheckClips(event.spokenTextKeys);

  PagePlayer player(play, lesson);
  for (int number = 0; number < int(document.pages.size()); ++number) {
    SCOPED_TRACE("page " + std::to_string(number + 1));
    ASSERT_EQ(lesson->PageIndex(), number);
    CheckPositions(*lesson->currentPage);
    for (const Ref<ConceptElement>& element : lesson->currentPage->GetAllInSubtree<ConceptElement>())
      CheckClips(element->AudioKeys());

    const bool couldLeave = screen->nextButton->Interactable();
    const int starsBefore = screen->StarsEarned();
    player.Play(document.pages[number]);
    const bool hasStar = screen->StarsEarned() > starsBefore;
    EXPECT_EQ(couldLeave, !hasStar) << "the child must stay on a page exactly if it has a star to earn";

    play.app.Tap(screen->nextButton);
    while (Input::IgnoresPressAt({})) play.app.Settle();  // the button ignores a quick second tap
    play.app.Frame();
  }

  const int stars = int(std::ranges::count_if(document.events, &CEEvent::earnStar));
  EXPECT_EQ(SceneParameters::conceptStars, stars);
  EXPECT_EQ(SceneParameters::conceptMaxStars, stars);
  EXPECT_EQ(SceneParameters::conceptStarsOnFirstAttempt, stars - player.mistakeCount);
}
LESSON_PLAYER("ConceptExplanation", PlayPagedLesson)

}  // namespace
}  // namespace paged
