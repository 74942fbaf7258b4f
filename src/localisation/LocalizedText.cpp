#include "localisation/LocalizedText.h"

#include "engine/objects/Layouts.h"
#include "engine/values/Chars.h"
#include "engine/values/Log.h"
#include "localisation/ILocalizationManager.h"

COMPONENT(LocalizedText)
ATTRIBUTE(term, "LocalizedText")
COMPONENT(LocalizedStringDecorator)
ATTRIBUTE(prefix, "LocalizedStringDecorator")
ATTRIBUTE(suffix, "LocalizedStringDecorator")
ATTRIBUTE(modifier, "LocalizedStringDecorator")

void LocalizedText::Awake() {
  const bool isCopy = bool(label);  // a copied object keeps its label
  if (!isCopy) {
    label = object->GetInSubtree<TextGraphic>(true);
    if (!label) return Log::Warning("{} has a term but no label", object->Path());
    shown = label->GetText();
  }
  // The label of a template may already have a term. The outer term wins.
  const Ref<LocalizedText> termOfLabel = label->object->Get<LocalizedText>();
  if (termOfLabel != this) Destroy(termOfLabel);
  ILocalizationManager::onTextsChanged.Add(this, [this] { Refresh(); });
  Refresh();
}

void LocalizedText::Refresh() {
  const bool wasReplaced = label && label->GetText() != shown;  // by code
  if (!label || wasReplaced || !ILocalizationManager::IsLoaded()) return;
  shown = ILocalizationManager::GetTranslation(term);
  const Ref<LocalizedStringDecorator> decorator = object->Get<LocalizedStringDecorator>();
  if (decorator && decorator->IsEnabled()) shown = decorator->Decorate(shown);
  label->SetText(shown);
}

void LocalizedStringDecorator::OnEnable() { Refresh(); }

void LocalizedStringDecorator::Configure(const std::string& newPrefix, const std::string& newSuffix,
                                         TextModifier newModifier) {
  prefix = newPrefix;
  suffix = newSuffix;
  modifier = newModifier;
  Refresh();
}

void LocalizedStringDecorator::Refresh() {
  if (auto text = object->Get<LocalizedText>()) text->Refresh();
}

std::string LocalizedStringDecorator::Decorate(const std::string& text) const {
  return prefix + ApplyModifier(text) + suffix;
}

std::string LocalizedStringDecorator::ApplyModifier(const std::string& text) const {
  const Culture& culture = ILocalizationManager::CurrentCulture();
  switch (modifier) {
    case TextModifier::ToUpper: return culture.Upper(text);
    case TextModifier::ToLower: return culture.Lower(text);
    case TextModifier::ToFirstUpper:
      return culture.Upper(Chars::Part(text, 0, 1)) + culture.Lower(Chars::Part(text, 1));
    case TextModifier::ToTitle: return culture.Title(text);
    default: return text;
  }
}
