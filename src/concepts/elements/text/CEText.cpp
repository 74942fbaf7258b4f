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

static TextAlign AlignFrom(int bits) {
  constexpr TextAlign aligns[3][3] = {{TextAlign::TopLeft, TextAlign::Top, TextAlign::TopRight},
                                      {TextAlign::Left, TextAlign::Centre, TextAlign::Right},
                                      {TextAlign::BottomLeft, TextAlign::Bottom, TextAlign::BottomRight}};

  using enum CDElement::Alignment;
  int column = 1;
  if (bits & Right) column = 2;
  else if (bits & (Left | Justified | Flush)) column = 0;
  int row = 1;
  if (bits & Top) row = 0;
  else if (bits & Bottom) row = 2;
  return aligns[row][column];
}

static TextJustification JustificationFrom(int bits) {
  if (bits & CDElement::Justified) return TextJustification::Justified;
  if (bits & CDElement::Flush) return TextJustification::Flush;
  return TextJustification::None;
}

static TextCentring VerticalCentringFrom(int bits) {
  if (bits & CDElement::Baseline) return TextCentring::Baseline;
  if (bits & CDElement::Midline) return TextCentring::Ink;
  return TextCentring::Lines;
}

static void ApplyAlignment(TextGraphic& text, int bits) {
  const TextCentring horizontalCentring = bits & CDElement::Geometry ? TextCentring::Ink : TextCentring::Lines;
  text.SetAlign(AlignFrom(bits));
  text.SetJustification(JustificationFrom(bits));
  text.SetCentring(horizontalCentring, VerticalCentringFrom(bits));
}

void CEText::SetUpProperties() {
  SetUpText();
  SetUpSpeaker();
  // The layout then marks the glossary terms.
  if (Type() == ConceptConstants::elementText) Parent()->Parent()->markedForUpdate = true;
}

void CEText::SetUpText() {
  text->SetText(record.text);
  text->SetColor(record.textColor);
  ApplyFontStyle(*text, record.fontStyle);
  ApplyAlignment(*text, record.textAlignment);
  const std::optional<int> fontSize = PageMetrics::FontSize(record.textType);
  if (fontSize) text->SetFontSize(*fontSize);
}

// Removes the markup, and the "__" that stands for a blank in a sentence.
static std::string SpokenTextOf(const CDElement& record) {
  // ParseMarks only removes real markup, not the "< 5 and 7 >" in "3 < 5 and 7 > 2".
  const std::u32string withoutMarkup = ParseMarks(record.spokenText, /*parseMarks=*/true).characters;
  return Chars::ReplaceAll(Chars::FromCodePoints(withoutMarkup), "_", "");
}

void CEText::SetUpSpeaker() {
  speaker->content = SpokenTextOf(record);
  speaker->hideBorder = IsInJoiningFrame() || IsInSortingFrame() || IsInTableCellUserSelect();
  speaker->UpdateSpeaker(/*isActive=*/false, /*isDisabled=*/false);
  speaker->object->SetActive(!HideSpeaker());
  textArea->SetOffsetsFromAnchors({.left = HideSpeaker() ? 0 : speaker->object->Width()});
}

bool CEText::HideSpeaker() const {
  const bool isInOption = Parent() && Parent()->role == Frame::Role::Option;
  return record.hideSpeaker || isInOption;
}

bool CEText::ShouldLockPosition() const {
  return !HideSpeaker() && (IsInJoiningFrame() || IsInSortingFrame() || IsInSortingAnswerFrame() || IsInTableCell());
}

void CEText::SetX(float x) {
  if (ShouldLockPosition()) {
    const float leftEdge = (Width() - Parent()->Width()) / 2;
    x = IsInSortingAnswerFrame() ? 0 : leftEdge;
  }
  Element::SetX(x);
}

void CEText::SetY(float y) { Element::SetY(ShouldLockPosition() ? 0 : y); }
