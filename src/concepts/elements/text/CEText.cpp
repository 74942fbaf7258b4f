#include "concepts/elements/text/CEText.h"

#include "concepts/scrolling/Kinds.h"
#include "concepts/scrolling/ScrollingConceptManager.h"
#include "engine/text/TextMarks.h"
#include "engine/values/Chars.h"

COMPONENT(CEText)
ELEMENT_KIND("text", "concepts/CEText")

void CEText::ApplyFontStyle(TextGraphic& text, int bits) {
  text.SetBold(bits & CDElement::Bold);
  text.SetItalic(bits & CDElement::Italic);
  text.SetLettering(CDElement::LetteringOf(bits));
}

static void ApplyAlignment(TextGraphic& text, int bits) {
  using enum CDElement::Alignment;
  const int column = bits & Right ? 2 : bits & (Left | Justified | Flush) ? 0 : 1;
  const int row = bits & Top ? 0 : bits & Bottom ? 2 : 1;
  text.SetAlign(TextAlign(3 * row + column));
  text.SetJustification(bits & Justified ? TextJustification::Justified
                        : bits & Flush   ? TextJustification::Flush
                                         : TextJustification::None);
  text.SetCentring(bits & Geometry ? TextCentring::Ink : TextCentring::Lines, bits & Baseline  ? TextCentring::Baseline
                                                                              : bits & Midline ? TextCentring::Ink
                                                                                               : TextCentring::Lines);
}

void CEText::SetUpProperties() {
  SetUpText();
  SetUpSpeaker();
  if (Type() == ConceptConstants::elementText) Parent()->Parent()->markedForUpdate = true;
}

void CEText::SetUpText() {
  text->SetText(record.text);
  text->SetColor(record.textColor);
  ApplyFontStyle(*text, record.fontStyle);
  ApplyAlignment(*text, record.textAlignment);
  if (auto size = PageMetrics::FontSize(record.textType)) text->SetFontSize(*size);
}

void CEText::SetUpSpeaker() {
  // ParseMarks only removes real markup, not the "< 5 and 7 >" in "3 < 5 and 7 > 2".
  speaker->content = Chars::ReplaceAll(Chars::FromCodePoints(ParseMarks(record.spokenText, true).characters), "_", "");
  speaker->hideBorder = IsInJoiningFrame() || IsInSortingFrame() || IsInTableCellUserSelect();
  speaker->UpdateSpeaker(false, false);
  speaker->object->SetActive(!HideSpeaker());
  textArea->SetOffsetsFromAnchors({.left = HideSpeaker() ? 0 : speaker->object->Width()});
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
