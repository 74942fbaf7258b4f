// Shows the text of a term in the current language, in the label on its object or in the first one below it.
//
//   <text name="titleText" term="labelError" size="840 80"/>
//   <use template="ui/CTAButton" name="okButton" term="buttonOK"/>
//   <text name="total" term="labelTotalStars" modifier="ToUpper" suffix=":"/>
//
// If code sets different text later, that text is kept.
#pragma once

#include "engine/objects/Component.h"
#include "engine/text/TextGraphic.h"

class LocalizedText : public Component {
 public:
  void Refresh();

  void Awake() override;

  FIELDS(term)

 private:
  std::string term;
  Ref<TextGraphic> label;
  std::string shown;
};

// Changes the case of that text, and adds a prefix and a suffix.
class LocalizedStringDecorator : public Component {
 public:
  enum class TextModifier { DontModify, ToUpper, ToLower, ToFirstUpper, ToTitle };

  void Configure(const std::string& prefix, const std::string& suffix, TextModifier modifier);
  std::string Decorate(const std::string& text) const;

  void OnEnable() override;

  FIELDS(prefix, suffix, modifier)

 private:
  std::string prefix, suffix;
  TextModifier modifier = TextModifier::DontModify;

  std::string ApplyModifier(const std::string& text) const;
  void Refresh();
};
