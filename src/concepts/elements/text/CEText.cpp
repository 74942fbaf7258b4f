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

static void AlignByCode(TextGraphic& text, int code) {
  using enum CDElement::Alignment;
  const int column = code & Right ? 2 : code & (Left | Justified | Flush) ? 0 : 1;
  const int row = code & Top ? 0 : code & Bottom ? 2 : 1;
  text.SetAlign(TextAlign(3 * row + column));
  text.SetJustification(code & Justified ? TextJustification::Justified
                        : code & Flush   ? TextJustification::Flush
                                         : TextJustification::None);
  text.SetCentring(code & Geometry ? TextCentring::Ink : TextCentring::Lines, code & Baseline  ? TextCentring::Baseline
                                                                              : code & Midline ? TextCentring::Ink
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
  AlignByCode(*text, record.textAlignment);
  if (auto size = PageMetrics::FontSize(record.textType)) text->SetFontSize(*size);
}

void CEText::SetUpSpeaker() {
  // ParseMarks only removes real markup, not the "< 5 and 7 >" in "3 < 5 and 7 > 2".
  speaker->content = Chars::ReplaceAll(Chars::FromCodePoints(ParseMarks(record.spokenText, true).characters), "_", "");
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
