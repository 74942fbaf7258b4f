#include "exercise/AnswersArea.h"

#include <algorithm>

#include "concepts/paged/PagedConceptManager.h"
#include "engine/text/TextGraphic.h"
#include "engine/ui/Layout.h"
#include "exercise/help/ExampleAreaResizer.h"
#include "questionstyles/parts/StackedLayout.h"
#include "state/document/CurrentStateManager.h"
#include "ui/keys/Keyboard.h"
#include "ui/keys/Keypad.h"

COMPONENT(AnswersArea)

static constexpr float margin = 64;               // around everything on the screen
static constexpr float insetWithoutExample = 30;  // from the question's text to the right edge of its area

void AnswersArea::LateUpdate() {
  if (object->Parent()->Size() != arrangedScreenSize) Arrange();
}

// Uses the first arrangement that has enough room. A keyboard starts at the top and grows downwards, because a narrow
// window has height to spare. A keypad is always at the bottom, so that its keys stay in the same place when a question
// has a picture.
void AnswersArea::Arrange() {
  constexpr float bottom = 0, middle = 0.5f, top = 1;
  // At these scales, the example ends above the answers and the keyboard in a 4:3 window.
  constexpr float smallExample = 0.82f, minExampleScale = 0.77f;
  arrangedScreenSize = object->Parent()->Size();

  const bool hasKeyboard = bool(answers->object->GetInSubtree<Keyboard>());
  const bool hasKeypad = bool(answers->object->GetInSubtree<Keypad>());
  float usualLevel = middle;
  if (hasKeyboard) usualLevel = top;
  else if (hasKeypad) usualLevel = bottom;
  const float roomiestLevel = hasKeyboard ? top : bottom;

  std::vector<Arrangement> candidates = LargePictureArrangements(usualLevel, roomiestLevel);
  candidates.push_back({.level = usualLevel});
  candidates.push_back({.level = roomiestLevel});
  candidates.push_back({.level = roomiestLevel, .exampleScale = smallExample});
  candidates.push_back({.level = roomiestLevel, .exampleScale = minExampleScale});
  for (const Arrangement& candidate : candidates) {
    Apply(candidate);
    if (HasRoomFor(candidate)) return;
  }
  Apply({.level = usualLevel, .isBesideExample = true});  // the example doesn't cover anything here
}

void AnswersArea::Clear() {
  SetExtraQuestionHeight(0);
  PlaceExample(exampleFramePosition->Scale().x, {});
  if (usualStageSize != Vec2()) answers->object->SetSize(usualStageSize);
}

void AnswersArea::MakeRoomForExample() {
  const bool isExampleShown = exampleFrame->Parent()->ActiveSelf();
  SetQuestionRightInset(isExampleShown ? InsetNextToExample(exampleFramePosition->Scale().x) : insetWithoutExample);
}

void AnswersArea::SetQuestionRightInset(float inset) {
  for (const Ref<SceneObject>& text : questionTexts) {
    Edges offsets = text->OffsetsFromAnchors();
    offsets.right = inset;
    text->SetOffsetsFromAnchors(offsets);
  }
}

// Makes the question's text area taller, and moves the answers down by the same amount.
void AnswersArea::SetExtraQuestionHeight(float moreHeight) {
  const float change = moreHeight - extraQuestionHeight;
  extraQuestionHeight = moreHeight;
  for (const Ref<SceneObject>& text : questionTexts) {
    Edges textOffsets = text->OffsetsFromAnchors();
    textOffsets.bottom -= change;
    text->SetOffsetsFromAnchors(textOffsets);
  }
  Edges answersOffsets = object->OffsetsFromAnchors();
  answersOffsets.top += change;
  object->SetOffsetsFromAnchors(answersOffsets);
}

void AnswersArea::SetStacked(bool isStacked) {
  if (usualStageSize == Vec2()) usualStageSize = answers->object->Size();
  const Ref<StackedLayout> stackedLayout = answers->object->GetInSubtree<StackedLayout>(true);
  if (!stackedLayout) return answers->object->SetSize(usualStageSize);

  answers->object->SetSize(isStacked ? stackedLayout->object->Size() : usualStageSize);
  stackedLayout->SetInUse(isStacked);
}

// A style may only set up its stacked layout for some of its questions. For the others, that layout has no size.
bool AnswersArea::CanStackAnswers() const {
  const Ref<StackedLayout> stackedLayout = answers->object->GetInSubtree<StackedLayout>(true);
  return stackedLayout && stackedLayout->object->Width() > 0;
}

// Returns the arrangements for a question about a picture or a story, starting with the best. The child must be able to
// see all of the picture clearly, even digits, and to read the story. So before the example gets smaller, the answers
// move, and then shrink next to it. In a narrow window, they may only fit if they are stacked, one below the other.
std::vector<AnswersArea::Arrangement> AnswersArea::LargePictureArrangements(float usualLevel,
                                                                            float roomiestLevel) const {
  const bool isExampleShown = exampleFrame->Parent()->ActiveSelf();
  const bool hasPicture = examplePicture->ActiveSelf();
  const bool hasStory = bool(exampleFrame->GetInSubtree<PagedConceptManager>());
  if (!isExampleShown || (!hasPicture && !hasStory)) return {};

  constexpr int maxAgeForLargestPictures = 6;
  std::vector<float> pictureScales = {0.6f};
  if (CurrentStateManager::GetActualAge() <= maxAgeForLargestPictures) pictureScales = {0.7f, 0.65f, 0.6f};

  std::vector<Arrangement> arrangements;
  const bool hasKeyboard = bool(answers->object->GetInSubtree<Keyboard>());
  for (float pictureScale : pictureScales) {
    const float scale = pictureScale / exampleScale;
    arrangements.push_back({.level = usualLevel, .exampleScale = scale});
    arrangements.push_back({.level = roomiestLevel, .exampleScale = scale});
    if (!hasKeyboard) arrangements.push_back({.level = usualLevel, .exampleScale = scale, .isBesideExample = true});
  }

  if (CanStackAnswers()) {
    for (float pictureScale : pictureScales) {
      const float scale = pictureScale / exampleScale;
      arrangements.push_back({.level = usualLevel, .exampleScale = scale, .isBesideExample = true, .isStacked = true});
      arrangements.push_back(
          {.level = usualLevel, .exampleScale = scale, .isStacked = true, .isBelowQuestion = true, .isLeft = true});
    }
  }

  // If none of these has room for the question, try them again with the picture below it.
  const std::vector<Arrangement> firstChoices = arrangements;
  for (Arrangement arrangement : firstChoices) {
    arrangement.isBelowQuestion = true;
    arrangements.push_back(arrangement);
  }
  return arrangements;
}

bool AnswersArea::HasRoomFor(const Arrangement& arrangement) const {
  if (IsAnswerCovered()) return false;
  if (!arrangement.HasEnlargedExample()) return true;
  if (MissingQuestionHeight() > 0) return false;

  const bool canShrinkAnswers = arrangement.isBesideExample || arrangement.isStacked;
  if (!canShrinkAnswers) return true;
  constexpr float minScaleBesideExample = 0.65f, minStackedScale = 0.55f;
  constexpr float minScaleWithKeypad = 0.71f;  // the keys must be large enough for a finger
  const bool hasKeypad = bool(answers->object->GetInSubtree<Keypad>());
  float minAnswersScale = arrangement.isStacked ? minStackedScale : minScaleBesideExample;
  if (hasKeypad) minAnswersScale = minScaleWithKeypad;
  return answers->object->Scale().x >= minAnswersScale;
}

float AnswersArea::InsetNextToExample(float scale) const { return margin + exampleFramePosition->Width() * scale; }

// Returns the distance from the question's text to the right edge of its area, for this scale and shift of the example.
float AnswersArea::QuestionRightInset(float scale, Vec2 shift) const {
  const bool isExampleBelowText = shift.y < 0;
  return isExampleBelowText ? insetWithoutExample : InsetNextToExample(scale);
}

// Scales the example towards its top right corner, and then shifts it. The example and the question's text are still
// where the last call put them, so they only move by the difference.
void AnswersArea::PlaceExample(float scale, Vec2 shift) {
  const Vec2 size = exampleFramePosition->Size();
  const float oldScale = exampleFramePosition->Scale().x;
  const float insetChange = QuestionRightInset(scale, shift) - QuestionRightInset(oldScale, exampleShift);
  const Vec2 towardsCorner = size * (oldScale - scale) / 2;
  const Vec2 position = exampleFramePosition->AnchoredPosition() + towardsCorner + shift - exampleShift;
  exampleShift = shift;

  const bool isExampleShown = exampleFrame->Parent()->ActiveSelf();
  if (isExampleShown) {
    for (const Ref<SceneObject>& text : questionTexts) {
      Edges offsets = text->OffsetsFromAnchors();
      offsets.right += insetChange;
      text->SetOffsetsFromAnchors(offsets);
    }
  }
  for (const Ref<SceneObject>& frame : {exampleFramePosition, exampleFrame}) {
    frame->SetAnchoredPosition(position);
    frame->SetScale(scale);
  }
  exampleFrame->GetInSubtree<ExampleAreaResizer>(true)->ResetResizeImage();
}

void AnswersArea::Apply(const Arrangement& arrangement) {
  constexpr float questionHeight = 144;
  constexpr float gapToExample = 32;
  const float scale = exampleScale * arrangement.exampleScale;
  const float exampleWidth = exampleFramePosition->Width() * scale;
  Vec2 shift;
  if (arrangement.isLeft) shift.x = -(exampleFrame->Parent()->Width() - 2 * margin - exampleWidth);
  if (arrangement.isBelowQuestion) shift.y = -questionHeight;
  PlaceExample(scale, shift);

  // If the question doesn't fit next to an enlarged example, HasRoomFor refuses the arrangement instead.
  SetExtraQuestionHeight(0);
  if (!arrangement.HasEnlargedExample()) MakeRoomForThirdLine();

  // The answers have the same margin on both sides, plus room for an example next to them.
  const float widthForExample = arrangement.isBesideExample ? exampleWidth + gapToExample : 0;
  Edges offsets = object->OffsetsFromAnchors();
  offsets.right = offsets.left + widthForExample;
  object->SetOffsetsFromAnchors(offsets);
  SetStacked(arrangement.isStacked);
  answers->SetLevel(arrangement.level);
}

// In a narrow window, the question may need a third line. Doesn't move anything if the text is only slightly too tall,
// for example because of a stacked fraction.
void AnswersArea::MakeRoomForThirdLine() {
  constexpr float negligibleHeight = 5;
  const float missingHeight = MissingQuestionHeight();
  if (missingHeight > negligibleHeight) SetExtraQuestionHeight(missingHeight);
}

float AnswersArea::MissingQuestionHeight() const {
  float missingHeight = 0;
  for (const Ref<SceneObject>& textArea : questionTexts) {
    const Ref<TextGraphic> text = textArea->Get<TextGraphic>();
    const bool isShown = text && textArea->IsActive();
    if (isShown) missingHeight = std::max(missingHeight, text->TextBounds().height - textArea->Height());
  }
  return missingHeight;
}

bool AnswersArea::IsAnswerCovered() const {
  const bool isExampleShown = exampleFrame->Parent()->ActiveSelf();
  if (!isExampleShown) return false;

  LayoutNow(*answers->object);
  const bool hasHandles = bool(exampleFrame->GetInSubtree<ExampleAreaResizer>());
  const float overhang = hasHandles ? 23 : 0;  // the handle in the example's bottom left corner sticks out
  const Rect frame = exampleFramePosition->CanvasBounds();
  const Rect example = Rect::FromEdges(frame.Left() - overhang, frame.Bottom() - overhang, frame.Right(), frame.Top());
  for (const Ref<Graphic>& graphic : answers->object->GetAllInSubtree<Graphic>()) {
    if (graphic->catchesTouches && graphic->object->CanvasBounds().Overlaps(example)) return true;
  }
  return false;
}
