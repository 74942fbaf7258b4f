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
  const std::vector<std::string> whole = Chars::Split(standard, ",");
  if (texts.size() < whole.size()) texts = whole;
  texts.resize(whole.size());
}

float CEBarModel::Fields::Number(size_t field) const {
  const float number = ParseFloat(texts[field]);
  return std::abs(number) < 1e12f ? number : 0;
}

void CEBarModel::Fill(BarModel& piece, const Fields& row, size_t customLabelField) {
  piece.symbol = Symbol();
  piece.currentValue = row.Number(0);
  piece.fillByUser = row.Flag(2);
  piece.SetCustomLabel(row.texts[customLabelField]);
  piece.correct = piece.graded = row.Flag(row.texts.size() - 2) && row.Flag(row.texts.size() - 1);
  pieces.push_back(&piece);
}

void CEBarModel::SetUpProperties() {
  for (const Ref<SceneObject>& old : model->Children()) Destroy(old);
  pieces.clear();
  const Rect room = Build();
  UpdateFillableLabels();
  for (const Ref<BarModel>& piece : pieces) piece->Redraw();
  AssignValuesToButtons();

  constexpr float margins = 48;
  const float scale = std::clamp((Parent()->Width() - margins) / room.width, 0.1f, 1.f);
  model->SetScale(scale);
  model->SetLocalPosition(-room.Centre() * scale);
  object->SetSize(room.Size() * scale);
}

std::vector<Ref<BarModel>> CEBarModel::Targets() const {
  std::vector<Ref<BarModel>> targets = pieces;
  std::erase_if(targets, [](const Ref<BarModel>& piece) { return !piece->fillByUser; });
  return targets;
}

// The child can only fill in visible pieces, and no more of them than the toolbox has buttons. Makes the others show
// their own values.
void CEBarModel::UpdateFillableLabels() {
  int count = 0;
  for (const Ref<BarModel>& target : Targets()) {
    if (target->object->ActiveSelf() && ++count <= valueButtonCount) continue;
    target->fillByUser = false;
    target->showing = true;
  }
}

// --- The toolbox

void CEBarModel::AssignValuesToButtons() {
  offers.clear();
  std::array<int, valueButtonCount> places = {0, 1, 2, 3, 4};
  Random::Shuffle(places);
  for (const Ref<BarModel>& target : Targets()) {
    if (target->graded) target->source = places[offers.size()];
    offers.push_back({target->AnswerText(), places[offers.size()]});
  }
  for (const std::string& wrong : record.distractors) {
    if (!offers.empty() && offers.size() < places.size()) offers.push_back({wrong, places[offers.size()]});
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
    auto offer = std::ranges::find(offers, button->buttonIndex, &Offer::buttonIndex);
    button->Deselect();
    button->object->SetActive(false);
    if (offer != offers.end()) button->SetButtonText(offer->text);
    button->SetInteractable(
        std::ranges::none_of(pieces, [&](const Ref<BarModel>& piece) { return piece->source == button->buttonIndex; }));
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
  auto target = std::ranges::find_if(
      pieces, [](const Ref<BarModel>& piece) { return piece->AcceptsValue() && piece->HoveringOver(); });
  if (target == pieces.end()) return button.item->Remove(button.object->Position());
  Place(button, **target);
  button.item->Remove((*target)->Caption()->object->Position());
}

// Doesn't show the toolbox again while the child is carrying a value, because that would drop the value.
void CEBarModel::OnPointerDown(const PointerEvent& event) {
  if (!SelectedButton()) Element::OnPointerDown(event);
}

void CEBarModel::OnPointerClick(const PointerEvent& event) {
  Ref<TBButton> button = SelectedButton();
  Ref<BarModel> piece = event.hit ? event.hit->GetInParents<BarModel>() : nullptr;
  if (!button || !piece) return;
  button->Deselect();
  if (piece->AcceptsValue()) Place(*button, *piece);
  else button->item->Remove(button->object->Position());
}

// --- The check

void CEBarModel::Grade() {
  if (IsStatic() || markedCorrect) return;
  const std::vector<Ref<BarModel>> targets = Targets();
  if (std::ranges::any_of(targets, [](const Ref<BarModel>& target) { return target->IsMissingValue(); }))
    return Page().MarkAsIncomplete();
  for (const Ref<BarModel>& target : targets) target->Grade();
  if (std::ranges::all_of(targets, [](const Ref<BarModel>& target) { return target->correct; }))
    Page().MarkCorrect(*this);
  else Page().MarkIncorrect(*this);
}

void CEBarModel::Reset() {
  for (const Ref<BarModel>& piece : pieces) piece->Reset();
  UpdateToolbox();
}
