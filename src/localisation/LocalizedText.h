// Shows a term in the label on its object, or in the first one below it, in the language of the moment.
//
//   <text name="titleText" term="labelError" size="840 80"/>
//   <use template="ui/CTAButton" name="okButton" term="buttonOK"/>
//   <text name="total" term="labelTotalStars" modifier="ToUpper" suffix=":"/>
//
// Text that code puts into the label later stays.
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

// Changes the letter case of that text, and puts something before and after it.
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
