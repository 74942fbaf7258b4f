#include "concepts/paged/ACUIPickerwheel.h"

#include "concepts/paged/elements/ConceptElement.h"
#include "engine/input/Pointer.h"
#include "engine/text/Text.h"
#include "engine/widgets/Button.h"

COMPONENT(ACUIPickerwheel)

void ACUIPickerwheel::ShowPickerWheel(const Ref<ConceptElement>& wheel) {
  Input::IgnorePressesFor(0.3);  // a second tap would close it, or choose
  linkedPickerWheel = wheel;
  object->SetActive(true);
  for (const Ref<SceneObject>& row : optionList->Children()) Destroy(row);
  const std::vector<std::string>& options = wheel->GetOptions();
  for (size_t i = 0; i < options.size(); ++i) AddOption(options[i], i + 1, options.size());
  border->SetColor(paged::WheelColour("medium"));
  topArrow->SetColor(paged::WheelColour("dark"));
  bottomArrow->SetColor(paged::WheelColour("dark"));
  tooltip->ShowTooltip(*wheel->object);
}

void ACUIPickerwheel::AddOption(const std::string& option, size_t number, size_t count) {
  const Ref<SceneObject> row = Instantiate(optionTemplate, optionList.Get());
  row->name = "Option " + std::to_string(number);
  row->Get<Button>()->onClick.Add(this, [this, option] { HidePickerWheel(option); });
  row->GetBelow<Text>()->SetText(option);
  row->Get<Graphic>()->SetColor(paged::WheelColour(option == linkedPickerWheel->ShownOption() ? "medium" : "light"));
  for (auto [name, isBetweenRows] : {std::pair("TopBorder", number > 1), std::pair("BottomBorder", number < count)}) {
    row->Find(name)->SetActive(isBetweenRows);
    row->Find(name)->Get<Graphic>()->SetColor(paged::WheelColour("medium"));
  }
}

void ACUIPickerwheel::HidePickerWheel(std::string choice) {
  const Ref<ConceptElement> wheel = linkedPickerWheel;
  Hide();
  Input::IgnorePressesFor(0.3);  // the page lies under the finger now
  if (wheel) wheel->Choose(choice);
}

void ACUIPickerwheel::Hide() {
  if (object->ActiveSelf()) Input::IgnoreSecondTap();  // it would press what lay beneath
  linkedPickerWheel = {};
  object->SetActive(false);
}

// By a whole row, however few of them are out of sight.
void ACUIPickerwheel::ScrollBy(float rows) {
  ScrollView& view = *tooltip->scrollView;
  const float hidden = optionList->Height() - view.object->Height();
  if (hidden <= 0) return;
  view.SetVerticalPosition(view.Position().y + rows * optionList->Height() / optionList->ChildCount() / hidden);
}
