#include "questionstyles/gaps/QSInsertType.h"

#include <algorithm>

#include "core/colours/BrandColor.h"
#include "core/helpers/CollectionExtensions.h"
#include "engine/drawing/graphics/Effects.h"
#include "questionstyles/gaps/GapText.h"
#include "questionstyles/parts/keys/TypedAnswer.h"
#include "ui/keys/InputUtil.h"
#include "ui/keys/TypedText.h"

QUESTION_STYLE(QSInsertType, {"inserttype", ProductTheme})

void QSInsertType::LoadQuestion(const Question& question) {
  GapText text(question.a);
  text.RemoveEmptyGaps(question.id);
  spaceValues = text.gaps;

  std::vector<std::string> placeholders;
  for (const std::string& answer : spaceValues) {
    const std::string widestText = NormaliseText(answer) + "n";  // leaves room for one more letter
    placeholders.push_back(GapParagraph::PlaceholderFor(widestText));
  }
  paragraph->between = text.between;
  paragraph->ChooseFontSize(placeholders);
  for (const Rect& room : paragraph->Show(placeholders)) AddSpace(room);

  cursor->SetSize({5, paragraph->FontSize()});
  keyboard->letterExtension = {this, [this] { RemoveOverflowingLetter(); }};
  keyboard->doneExtension = {this, [this] { CheckAnswer(); }};
  SelectSpace(0);
}

void QSInsertType::AddSpace(const Rect& room) {
  const int index = int(spaces.size());
  const Ref<SceneObject> space = Duplicate(*spaceTemplate, paragraph->object.Get());
  space->name = "Space" + std::to_string(index);
  space->SetWidth(room.width);
  space->SetLocalPosition(room.Centre());
  space->Find("Box")->SetHeight(room.height);
  space->Get<Button>()->onClick.Add(this, [this, index] { SelectSpace(index); });

  const Ref<Text> label = space->GetInSubtree<Text>();
  label->SetFontSize(paragraph->FontSize());
  label->SetText(TypedText::placeholder);
  spaces.push_back(label);
}

// --- Typing

void QSInsertType::SelectSpace(int index) {
  spaceIndex = std::clamp(index, 0, int(spaces.size()) - 1);
  HighlightSelectedSpace();

  const Ref<Text>& selected = spaces[spaceIndex];
  keyboard->target = selected;
  keyboard->maxTextLength = Chars::Length(spaceValues[spaceIndex]);
  cursor->SetParent(selected->object.Get(), SceneObject::Keep::LocalTransform);
}

void QSInsertType::HighlightSelectedSpace() {
  for (int i = 0; i < std::ssize(spaces); ++i) {
    const bool isSelected = i == spaceIndex;
    const Color colour = isSelected ? BrandColor::Purple : BrandColor::Yellow;
    const SceneObject& box = *spaces[i]->object->Parent();
    box.Get<Image>()->SetColor(BrandColor::SetSaturation(colour, 0.2f));
    box.Get<Outline>()->SetColor(colour);
  }
}

void QSInsertType::Update() {
  if (spaces.empty() || !IsKeyboardInteractionEnabled() || keyboard->IsDisabled()) return;
  if (!InputUtil::GetKeyDown(Key::Tab)) return;
  const int step = Input::IsShiftHeld() ? -1 : 1;
  SelectSpace(spaceIndex + step);
}

void QSInsertType::RemoveOverflowingLetter() {
  const Ref<Text>& typed = spaces[spaceIndex];
  const bool fits = typed->PreferredSize().x <= typed->object->Width();
  if (fits) return;
  fullSpaceSound->Play();
  typed->SetText(TypedText::WithoutLastCharacter(typed->GetText()));
}

// --- Marking

bool QSInsertType::IsCorrect(int index) const {
  return NormaliseText(spaces[index]->GetText()) == NormaliseText(spaceValues[index]);
}

// Called by the Done key. If the selected gap is right, but another one isn't, goes on to the next gap.
void QSInsertType::CheckAnswer() {
  const bool areAllCorrect = Every(spaces, [this](const Ref<Text>&, int index) { return IsCorrect(index); });
  const bool isMistakeElsewhere = !areAllCorrect && IsCorrect(spaceIndex);
  if (isMistakeElsewhere) {
    SelectSpace((spaceIndex + 1) % int(spaces.size()));
    Input::IgnoreSecondTap();  // otherwise, a double tap on Done would mark the next gap
    return;
  }

  SubmitTypedAnswer(*this, areAllCorrect, *keyboard, *answerBox);
  if (areAllCorrect) cursor->SetActive(false);
}
