#include "concepts/elements/text/CEText.h"

#include "concepts/scrolling/Kinds.h"
#include "concepts/scrolling/ScrollingConceptManager.h"
#include "engine/text/TextMarks.h"
#include "engine/values/Chars.h"

COMPONENT(CEText)
ELEMENT_KIND("text", "concepts/CEText")

static TextAlign AlignOfCode(int code) {
  int column = code & CDElement::Right ? 2 : code & CDElement::Left ? 0 : 1;
  int row = code & CDElement::Top ? 0 : code & CDElement::Bottom ? 2 : 1;
  return TextAlign(3 * row + column);
}

void CEText::SetUpProperties() {
  SetUpLetters();
  SetUpSpeaker();
  if (Type() == ConceptConstants::elementText) Parent()->Parent()->markedForUpdate = true;
}

void CEText::SetUpLetters() {
  std::string shown = record.text;
  if (record.fontStyle & CDElement::UpperCase) shown = Page().ConceptCultureInfo().Upper(shown);
  if (record.fontStyle & CDElement::LowerCase) shown = Page().ConceptCultureInfo().Lower(shown);
  if (text->object->Get<Text>()) {
    if (record.fontStyle & CDElement::Underline) shown = "<u>" + shown + "</u>";
    if (record.fontStyle & CDElement::Strikethrough) shown = "<s>" + shown + "</s>";
  }
  text->SetText(shown);
  text->SetColor(record.textColor);
  text->SetBold(record.fontStyle & CDElement::Bold);
  text->SetItalic(record.fontStyle & CDElement::Italic);
  text->SetAlign(AlignOfCode(record.textAlignment));
  if (auto size = PageMeasures::FontSize(record.textType)) text->SetFontSize(*size);
}

void CEText::SetUpSpeaker() {
  // "3 < 5 and 7 > 2" holds no mark.
  speaker->content = Chars::ReplaceAll(Chars::FromCodes(ReadMarks(record.spokenText, true).characters), "_", "");
  speaker->hideBorder = IsInJoiningFrame() || IsInSortingFrame() || IsInTableCellUserSelect();
  speaker->UpdateSpeaker(false, false);
  speaker->object->SetActive(!HideSpeaker());
  textArea->SetOffsets({.left = HideSpeaker() ? 0 : speaker->object->Width()});
}

bool CEText::HideSpeaker() const { return record.hideSpeaker || (Parent() && Parent()->role == Frame::Role::Option); }

bool CEText::ShouldLockPosition() const {
  return !HideSpeaker() && (IsInJoiningFrame() || IsInSortingFrame() || IsInSortingAnswerFrame() || IsInTableCell());
}

void CEText::SetX(float x) {
  if (ShouldLockPosition()) x = IsInSortingAnswerFrame() ? 0 : (Width() - Parent()->Width()) / 2;
  Element::SetX(x);
}

void CEText::SetY(float y) { Element::SetY(ShouldLockPosition() ? 0 : y); }
