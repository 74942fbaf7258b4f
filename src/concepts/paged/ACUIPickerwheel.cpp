#include "concepts/paged/ACUIPickerwheel.h"

#include "concepts/paged/elements/ConceptElement.h"
#include "engine/input/Pointer.h"
#include "engine/text/Text.h"
#include "engine/widgets/Button.h"

COMPONENT(ACUIPickerwheel)

void ACUIPickerwheel::ShowPickerWheel(const Ref<ConceptElement>& wheel) {
  Input::IgnorePressesFor(0.3);  // a second tap would close the list or choose an option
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
  const bool isSelected = option == linkedPickerWheel->SelectedOption();
  const Ref<SceneObject> row = Instantiate(optionTemplate, optionList.Get());
  row->name = "Option " + std::to_string(number);
  row->Get<Button>()->onClick.Add(this, [this, option] { HidePickerWheel(option); });
  row->GetInSubtree<Text>()->SetText(option);
  row->Get<Graphic>()->SetColor(paged::WheelColour(isSelected ? "medium" : "light"));

  auto setUpBorder = [&](const char* name, bool isBetweenRows) {
    const Ref<SceneObject> rowBorder = row->Find(name);
    rowBorder->SetActive(isBetweenRows);
    rowBorder->Get<Graphic>()->SetColor(paged::WheelColour("medium"));
  };
  setUpBorder("TopBorder", number > 1);
  setUpBorder("BottomBorder", number < count);
}

void ACUIPickerwheel::HidePickerWheel(std::string choice) {
  const Ref<ConceptElement> wheel = linkedPickerWheel;
  Hide();
  Input::IgnorePressesFor(0.3);  // the page is now under the finger
  if (wheel) wheel->Choose(choice);
}

void ACUIPickerwheel::Hide() {
  if (object->ActiveSelf()) Input::IgnoreSecondTap();  // a second tap would press what was behind the list
  linkedPickerWheel = {};
  object->SetActive(false);
}

// Scrolls by whole rows, however few of them are out of view.
void ACUIPickerwheel::ScrollBy(float rows) {
  ScrollView& view = *tooltip->scrollView;
  const float hiddenHeight = optionList->Height() - view.object->Height();
  if (hiddenHeight <= 0) return;
  const float distance = rows * optionList->Height() / optionList->ChildCount();
  view.SetVerticalPosition(view.Position().y + distance / hiddenHeight);
}
