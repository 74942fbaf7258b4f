#include "questionstyles/numberline/QSNLAdd.h"

#include "core/colours/BrandColor.h"
#include "core/colours/Palette.h"
#include "core/helpers/StringExtensions.h"
#include "engine/ui/Layout.h"
#include "engine/values/Chars.h"
#include "ui/keys/InputUtil.h"

QUESTION_STYLE(QSNLAdd, {"nladd"})

void QSNLAdd::LoadQuestion(const Question& question) {
  const bool wantsShortLine = ParseInt(question.b) == 10;
  const std::set<int> blanks = ShowNumberLine(question, wantsShortLine);
  popup->numberOverride = {this, [this](const std::string& key) { TypeKey(key); }};
  popup->backspaceOverride = {this, [this] { DeleteLastDigit(); }};
  popup->doneAction = {this, [this] { Confirm(); }};
  background->onClick.Add(this, [this] {
    ClosePopup();
    SubmitIfAllCorrect();
  });

  for (const Ref<SceneObject>& label : labels->Children()) {
    const bool isBlank = blanks.contains(label->SiblingIndex());
    if (isBlank) TurnIntoBlank(label->Get<Button>());
    else TurnIntoPlainText(*label->Get<Button>(), Palette::text);
  }
  LayoutNow(*object);
  Select(inputAreas.front());
}

void QSNLAdd::TurnIntoBlank(const Ref<Button>& label) {
  label->object->Get<Graphic>()->SetColor(Palette::starEdge);
  label->object->Find("face")->Get<Graphic>()->SetColor(BrandColor::Yellow);
  TextOf(*label->object)->SetText("_");
  TextOf(*label->object)->SetColor(Palette::text);
  label->onClick.Add(this, [this, label] { Select(label); });
  inputAreas.push_back(label);
}

void QSNLAdd::TurnIntoPlainText(Button& label, const Color& textColour) {
  label.SetEnabled(false);
  label.object->Get<Graphic>()->SetEnabled(false);
  label.object->Find("face")->SetActive(false);
  TextOf(*label.object)->SetColor(textColour);
}

void QSNLAdd::Select(const Ref<Button>& blank) {
  selectedInput = blank;
  OpenKeypadNextTo(*blank->object);
}

// The keypad appears to the lower right of the blank, unless there's no room.
void QSNLAdd::OpenKeypadNextTo(const SceneObject& blank) {
  // As multiples of the keypad's size. Its pivot is near the lower right corner, so at first, the blank is about a
  // fifth of its size away from it. After these steps, that's also the distance on the other side.
  constexpr float stepToLeft = 1.35f, stepUp = 1.4f;
  SceneObject& keypad = *popup->object;
  const SceneObject& room = *keypad.Parent();
  keypad.SetActive(true);

  const Vec2 size = keypad.Size();
  Vec2 position = blank.ConvertPointTo(room, {}) + Vec2(size.x, -size.y);
  const bool isTooFarRight = position.x > (room.Width() - size.x) / 2;
  const bool isTooLow = position.y < (size.y - room.Height()) / 2;
  if (isTooFarRight) position.x -= stepToLeft * size.x;
  if (isTooLow) position.y += stepUp * size.y;
  keypad.SetLocalPosition(position);
  ShowArrow(/*isOnRight=*/isTooFarRight, /*isAtBottom=*/isTooLow);
}

// Shows the corner's arrow, which points at the blank, and hides the other three.
void QSNLAdd::ShowArrow(bool isOnRight, bool isAtBottom) {
  // The arrows are at the top left, top right, bottom left and bottom right.
  const int arrowIndex = (isOnRight ? 1 : 0) + (isAtBottom ? 2 : 0);
  for (const Ref<SceneObject>& arrow : arrows->Children()) {
    arrow->SetActive(arrow->SiblingIndex() == arrowIndex);
  }
}

// Doesn't change the selected blank if it's already right. Tab still selects such blanks.
void QSNLAdd::TypeKey(const std::string& key) {
  constexpr size_t maxDigits = 2;
  keypressDelay.End();  // after typing, Tab works again straight away
  if (!selectedInput->IsEnabled()) return;

  const Ref<Text> label = TextOf(*selectedInput->object);
  const std::string typed = Chars::ReplaceAll(label->GetText(), "_", "");
  const bool isFull = typed.size() >= maxDigits;
  label->SetText(isFull ? typed : typed + key);
}

void QSNLAdd::DeleteLastDigit() {
  if (!selectedInput->IsEnabled()) return;
  const Ref<Text> label = TextOf(*selectedInput->object);
  const std::string typed = label->GetText();
  const bool hasTwoDigits = typed.size() >= 2;
  label->SetText(hasTwoDigits ? typed.substr(0, 1) : "_");
}

// Ignores an empty blank. Otherwise, pressing Enter twice would submit the next blank before anything is typed there.
void QSNLAdd::Confirm() {
  const bool isEmpty = TextOf(*selectedInput->object)->GetText() == "_";
  if (isEmpty) return;
  if (!ShowsCorrectNumber(*selectedInput->object)) {
    MarkAnswer(false);
    if (!InAssessment()) answerBox->ShowMistake();
    return;
  }

  TurnIntoPlainText(*selectedInput, Palette::success);
  ClosePopup();
  SubmitIfAllCorrect();
  const auto next = std::ranges::find_if(inputAreas, [](const Ref<Button>& blank) { return blank->IsEnabled(); });
  if (next == inputAreas.end()) return;
  Select(*next);
  Input::IgnorePressesFor(0.3);  // a double tap on Done would hit the next blank's keypad
}

void QSNLAdd::SubmitIfAllCorrect() {
  auto isCorrect = [](const Ref<Button>& blank) { return ShowsCorrectNumber(*blank->object); };
  if (std::ranges::all_of(inputAreas, isCorrect)) MarkAnswer(true);
}

bool QSNLAdd::ShowsCorrectNumber(const SceneObject& label) {
  return TextOf(label)->GetText() == std::to_string(label.SiblingIndex());
}

// Tab selects the next blank, and Shift+Tab the previous one.
void QSNLAdd::Update() {
  const bool isTabPressed = InputUtil::GetKeyDown(Key::Tab);
  if (!isTabPressed || inputAreas.empty() || keypressDelay.IsOn() || !IsKeyboardInteractionEnabled()) return;
  const int count = int(inputAreas.size());
  const int step = Input::IsShiftHeld() ? -1 : 1;
  const int selectedIndex = int(std::ranges::find(inputAreas, selectedInput) - inputAreas.begin());
  Select(inputAreas[(selectedIndex + step + count) % count]);
  keypressDelay.Begin();
}
