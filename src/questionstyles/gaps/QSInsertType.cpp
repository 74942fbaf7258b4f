#include "questionstyles/gaps/QSInsertType.h"

#include <algorithm>

#include "core/colours/BrandColor.h"
#include "core/helpers/CollectionExtensions.h"
#include "engine/drawing/graphics/Effects.h"
#include "questionstyles/gaps/GapText.h"
#include "ui/keys/InputUtil.h"
#include "ui/keys/TypedText.h"

QUESTION_STYLE(QSInsertType, {"inserttype", ProductTheme})

void QSInsertType::LoadQuestion(const Question& question) {
  GapText text(question.a);
  text.RemoveEmptyGaps(question.id);
  spaceValues = text.gaps;
  std::vector<std::string> rooms;
  for (const std::string& answer : spaceValues)
    rooms.push_back(GapParagraph::PlaceholderFor(GapText::NormaliseText(answer) + "n"));
  paragraph->between = text.between;
  paragraph->ChooseFontSize(rooms);
  for (const Rect& room : paragraph->Show(rooms)) AddSpace(room);

  cursor->SetSize({5, paragraph->FontSize()});
  keyboard->letterExtension = {this, [this] { RemoveOverflowingLetter(); }};
  keyboard->doneExtension = {this, [this] { CheckAnswer(); }};
  SelectSpace(0);
}

void QSInsertType::AddSpace(const Rect& room) {
  const int index = int(spaces.size());
  Ref<SceneObject> space = Duplicate(*spaceTemplate, paragraph->object.Get());
  space->name = "Space" + std::to_string(index);
  space->SetWidth(room.width);
  space->SetLocalPosition(room.Centre());
  space->Find("Box")->SetHeight(room.height);
  space->Get<Button>()->onClick.Add(this, [this, index] { SelectSpace(index); });
  spaces.push_back(space->GetInSubtree<Text>());
  spaces.back()->SetFontSize(paragraph->FontSize());
  spaces.back()->SetText(TypedText::placeholder);
}

// --- Typing

void QSInsertType::SelectSpace(int index) {
  spaceIndex = std::clamp(index, 0, int(spaces.size()) - 1);
  for (int i = 0; i < std::ssize(spaces); ++i) {
    const Color colour = i == spaceIndex ? BrandColor::Purple : BrandColor::Yellow;
    const SceneObject& box = *spaces[i]->object->Parent();
    box.Get<Image>()->SetColor(BrandColor::SetSaturation(colour, 0.2f));
    box.Get<Outline>()->SetColor(colour);
  }
  keyboard->target = spaces[spaceIndex];
  keyboard->maxTextLength = Chars::Length(spaceValues[spaceIndex]);
  cursor->SetParent(spaces[spaceIndex]->object.Get(), SceneObject::Keep::LocalTransform);
}

void QSInsertType::Update() {
  if (spaces.empty() || !IsKeyboardInteractionEnabled() || keyboard->IsDisabled()) return;
  const bool isBack = Input::IsShiftHeld();
  if (InputUtil::GetKeyDown(Key::Tab)) SelectSpace(spaceIndex + (isBack ? -1 : 1));
}

void QSInsertType::RemoveOverflowingLetter() {
  const Ref<Text>& typed = spaces[spaceIndex];
  if (typed->PreferredSize().x <= typed->object->Width()) return;
  fullSpaceSound->Play();
  typed->SetText(TypedText::WithoutLastCharacter(typed->GetText()));
}

// --- Marking

bool QSInsertType::IsCorrect(int index) const {
  return GapText::NormaliseText(spaces[index]->GetText()) == GapText::NormaliseText(spaceValues[index]);
}

void QSInsertType::CheckAnswer() {
  if (Every(spaces, [this](const Ref<Text>&, int index) { return IsCorrect(index); })) {
    InAssessment() ? keyboard->Disable() : keyboard->FadeOutAsCorrect();
    cursor->SetActive(false);
    submitStatus = 1;
  } else if (IsCorrect(spaceIndex)) {
    SelectSpace((spaceIndex + 1) % int(spaces.size()));
    Input::IgnoreSecondTap();  // otherwise, a double tap on Done would mark the next gap
  } else if (InAssessment()) {
    keyboard->Disable();
    submitStatus = -1;
  } else {
    keyboard->ShowConfirmationOverlay({this, [this] { SubmitMistake(); }});
  }
}

void QSInsertType::SubmitMistake() {
  submitStatus = -1;
  answerBox->ShowMistake();
}
