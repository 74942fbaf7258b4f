#include "concepts/elements/barmodels/CEBarModel.h"

#include "concepts/scrolling/Kinds.h"
#include "concepts/scrolling/ScrollingConceptManager.h"
#include "concepts/scrolling/around/TBButton.h"
#include "core/helpers/StringExtensions.h"
#include "engine/values/Random.h"

class TBBarModel : public ToolboxPanel {
 public:
  void Show(Element& element) override { element.object->Get<CEBarModel>()->UpdateToolbox(); }
  void ClearFloatingContent() override {
    for (const Ref<TBButton>& button : object->GetAllInSubtree<TBButton>()) button->Deselect();
  }
};

COMPONENT(TBBarModel)
COMPONENT(CEBarModel)
TOOLBOX_PANEL("partWholeBarModel", "concepts/TBBarModel")
TOOLBOX_PANEL("comparisonBarModel", "concepts/TBBarModel")

// --- Building

CEBarModel::Fields::Fields(const std::string& row, const std::string& standard) : texts(Chars::Split(row, ",")) {
  const std::vector<std::string> standardTexts = Chars::Split(standard, ",");
  if (texts.size() < standardTexts.size()) texts = standardTexts;
  texts.resize(standardTexts.size());
}

float CEBarModel::Fields::Number(size_t field) const {
  constexpr float largest = 1e12f;  // much larger ones couldn't be formatted, because Decimal would throw
  const float number = ParseFloat(texts[field]);
  return std::abs(number) < largest ? number : 0;
}

// In every row, the last two fields are "1" for a solved piece.
bool CEBarModel::Fields::IsSolved() const { return Flag(texts.size() - 2) && Flag(texts.size() - 1); }

void CEBarModel::Fill(BarModel& piece, const Fields& row, size_t customLabelField) {
  piece.symbol = Symbol();
  piece.currentValue = row.Number(AnyField::value);
  piece.fillByUser = row.Flag(AnyField::fillByUser);
  piece.SetCustomLabel(row.texts[customLabelField]);
  piece.correct = row.IsSolved();
  piece.graded = row.IsSolved();
  pieces.push_back(&piece);
}

void CEBarModel::SetUpProperties() {
  for (const Ref<SceneObject>& old : model->Children()) Destroy(old);
  pieces.clear();
  const Rect bounds = Build();
  UpdateFillableLabels();
  for (const Ref<BarModel>& piece : pieces) piece->Redraw();
  AssignValuesToButtons();
  FitIntoFrame(bounds);
}

void CEBarModel::FitIntoFrame(const Rect& bounds) {
  constexpr float margins = 48;
  const float scale = std::clamp((Parent()->Width() - margins) / bounds.width, 0.1f, 1.f);
  model->SetScale(scale);
  model->SetLocalPosition(-bounds.Centre() * scale);
  object->SetSize(bounds.Size() * scale);
}

std::vector<Ref<BarModel>> CEBarModel::Targets() const {
  std::vector<Ref<BarModel>> targets = pieces;
  std::erase_if(targets, [](const Ref<BarModel>& piece) { return !piece->fillByUser; });
  return targets;
}

// The child can only fill in visible pieces, and no more of them than the toolbox has buttons. Makes the others show
// their own values.
void CEBarModel::UpdateFillableLabels() {
  int fillableCount = 0;
  for (const Ref<BarModel>& target : Targets()) {
    const bool isFillable = target->object->ActiveSelf() && fillableCount < valueButtonCount;
    if (isFillable) {
      fillableCount++;
    } else {
      target->fillByUser = false;
      target->showing = true;
    }
  }
}

// --- The toolbox

void CEBarModel::AssignValuesToButtons() {
  const std::vector<Ref<BarModel>> targets = Targets();
  std::vector<std::string> values;
  for (const Ref<BarModel>& target : targets) values.push_back(target->AnswerText());
  const bool hasTask = !targets.empty();
  if (hasTask) values.insert(values.end(), record.distractors.begin(), record.distractors.end());

  std::array<int, valueButtonCount> shuffledButtons = {0, 1, 2, 3, 4};
  Random::Shuffle(shuffledButtons);
  const size_t offerCount = std::min(values.size(), shuffledButtons.size());
  offers.clear();
  for (size_t i = 0; i < offerCount; i++) offers.push_back({.text = values[i], .buttonIndex = shuffledButtons[i]});

  for (size_t i = 0; i < targets.size(); i++) {
    // A target that's solved from the start has already used its value.
    if (targets[i]->graded) targets[i]->source = offers[i].buttonIndex;
  }
}

std::vector<Ref<TBButton>> CEBarModel::Buttons() const {
  return Page().toolbox->GetOrCreatePanel(Type())->object->GetAllInSubtree<TBButton>(true);
}

Ref<TBButton> CEBarModel::SelectedButton() const {
  if (Page().focusedElement != this) return {};
  for (const Ref<TBButton>& button : Buttons()) {
    if (button->selected) return button;
  }
  return {};
}

// A button stays disabled for as long as its value is in a piece.
void CEBarModel::UpdateToolbox() {
  if (Page().focusedElement != this) return;
  for (const Ref<TBButton>& button : Buttons()) {
    const auto offer = std::ranges::find(offers, button->buttonIndex, &Offer::buttonIndex);
    button->Deselect();
    button->object->SetActive(false);
    if (offer != offers.end()) button->SetButtonText(offer->text);  // also shows the button

    auto hasItsValue = [&](const Ref<BarModel>& piece) { return piece->source == button->buttonIndex; };
    button->SetInteractable(std::ranges::none_of(pieces, hasItsValue));
  }
}

void CEBarModel::Place(TBButton& button, BarModel& target) {
  for (const Ref<TBButton>& other : Buttons()) {
    if (other->buttonIndex == target.source) other->SetInteractable(true);
  }
  target.Place(button.PlainText(), button.buttonIndex);
  button.SetInteractable(false);
}

void CEBarModel::OnValueTapped(TBButton& button) {
  Input::IgnoreSecondTap();  // a second tap would put the value down again
  if (button.selected) button.Deselect();
  else if (!SelectedButton()) button.Select();
}

bool CEBarModel::TryBeginValueDrag(TBButton& button) {
  if (SelectedButton()) return false;
  button.look->SetOpacity(0.5f);
  return true;
}

void CEBarModel::OnValueDropped(TBButton& button, const PointerEvent& event) {
  auto isTarget = [](const Ref<BarModel>& piece) { return piece->AcceptsValue() && piece->HoveringOver(); };
  const auto target = std::ranges::find_if(pieces, isTarget);
  if (target == pieces.end()) return button.item->Remove(button.object->Position());
  Place(button, **target);
  button.item->Remove((*target)->Caption()->object->Position());
}

// Doesn't show the toolbox again while the child is carrying a value, because that would drop the value.
void CEBarModel::OnPointerDown(const PointerEvent& event) {
  if (!SelectedButton()) Element::OnPointerDown(event);
}

void CEBarModel::OnPointerClick(const PointerEvent& event) {
  const Ref<TBButton> button = SelectedButton();
  if (!button || !event.hit) return;
  const Ref<BarModel> piece = event.hit->GetInParents<BarModel>();
  if (!piece) return;

  button->Deselect();  // also hides the value at the pointer
  if (piece->AcceptsValue()) Place(*button, *piece);
  else button->item->Remove(button->object->Position());  // shows the value flying back
}

// --- The check

void CEBarModel::Grade() {
  if (IsStatic() || markedCorrect) return;
  const std::vector<Ref<BarModel>> targets = Targets();
  const bool isIncomplete =
      std::ranges::any_of(targets, [](const Ref<BarModel>& target) { return target->IsMissingValue(); });
  if (isIncomplete) return Page().MarkAsIncomplete();

  for (const Ref<BarModel>& target : targets) target->Grade();
  const bool isCorrect = std::ranges::all_of(targets, [](const Ref<BarModel>& target) { return target->correct; });
  if (isCorrect) Page().MarkCorrect(*this);
  else Page().MarkIncorrect(*this);
}

void CEBarModel::Reset() {
  for (const Ref<BarModel>& piece : pieces) piece->Reset();
  UpdateToolbox();
}
