// Shows glossary terms in bold, once per layout, and puts a toggle over each of them.
#include <fmt/format.h>

#include <algorithm>

#include "concepts/elements/text/CEText.h"
#include "concepts/elements/text/GlossaryToggle.h"
#include "concepts/scrolling/ScrollingConceptManager.h"
#include "core/colours/BrandColor.h"
#include "core/helpers/ListQueries.h"
#include "core/helpers/StringExtensions.h"
#include "engine/input/Pointer.h"
#include "engine/text/TextMarks.h"

COMPONENT(GlossaryToggle)

void GlossaryToggle::Toggle() {
  ScrollingConceptManager& page = *ConceptConstants::ConceptManager();
  const bool wasOn = isOn;
  page.CloseGlossary();
  SetOn(!wasOn);
  if (!isOn) return;
  page.ShowGlossaryPopup(term, *touchArea);
  Input::IgnoreSecondTap();  // a second tap would close the pop-up
}

void GlossaryToggle::SetOn(bool on) {
  isOn = on;
  background->SetColor(BrandColor::Yellow.WithAlpha(on ? 0.5f : 0));
}

namespace TextGlossary {

using Term = GlossaryData::GlossaryTerm;

std::string InBold(const std::string& word) { return "<b>" + word + "</b>"; }

// The longest terms come first, so that "factor" doesn't match part of "common factor".
std::vector<Term> Candidates(std::vector<Term> terms, const Layout& layout) {
  std::erase_if(terms, [&](const Term& entry) {
    return entry.term.empty() || std::ranges::count(layout.appliedGlossaryMatches, entry.term);
  });
  for (const std::string& excluded : Chars::Split(layout.record.excludedTerms, ","))
    std::erase_if(terms, [&](const Term& entry) { return entry.term == Chars::Trim(excluded); });
  return ListQuery::OrderBy(terms, [](const Term& entry) { return -Chars::Length(entry.term); });
}

bool IsInBold(const std::string& text, const std::string& word) {
  constexpr std::string_view openingMark = "<b>", closingMark = "</b>";
  for (size_t mark = text.find(openingMark); mark != text.npos; mark = text.find(openingMark, mark + 1)) {
    const size_t start = mark + openingMark.size();
    const size_t end = text.find(closingMark, mark);
    if (std::string_view(text).substr(start, end - start).contains(word)) return true;
  }
  return false;
}

// Makes each term bold where it first occurs, and adds it to `matches`, which already contains the terms in earlier
// texts of the layout. Until all terms have been found, placeholders replace them, so that shorter terms don't match
// inside longer ones.
std::string WithTermsInBold(std::string text, const std::vector<Term>& terms, std::vector<std::string>& matches) {
  auto placeholder = [](size_t index) { return fmt::format("\1{}\1", index); };
  const size_t firstNewMatch = matches.size();
  for (const Term& entry : terms) {
    if (!ContainsIsolatedTerm(text, entry.term) || IsInBold(text, entry.term)) continue;
    const bool isAlreadyMarked = std::ranges::count(matches, entry.term) > 0;
    if (isAlreadyMarked) continue;
    text = ReplaceOnceIfIsolated(text, entry.term, placeholder(matches.size()));
    matches.push_back(entry.term);
  }

  for (size_t i = firstNewMatch; i < matches.size(); i++) text = ReplaceOnce(text, placeholder(i), InBold(matches[i]));
  return text;
}

struct Occurrence {
  size_t byte;
  TextCharacter first, last;
};

// Finds the word wherever it's bold. Returns the last one first, so that replacing it doesn't move the others.
std::vector<Occurrence> BoldOccurrences(Text& label, const std::string& word) {
  const std::string& text = label.GetText();
  const std::string boldWord = InBold(word);
  std::vector<Occurrence> occurrences;
  for (size_t byte = text.find(boldWord); byte != text.npos; byte = text.find(boldWord, byte + 1)) {
    const auto& characters = label.Layout().Characters();
    const size_t first = ParseMarks(text.substr(0, byte), /*parseMarks=*/true).characters.size();
    const size_t last = first + Chars::Length(word) - 1;
    if (last < characters.size()) occurrences.insert(occurrences.begin(), {byte, characters[first], characters[last]});
  }
  return occurrences;
}

// Makes the word plain again wherever it wraps onto a second line, because a toggle can't cover two lines. Returns true
// if it has found such a place.
bool RemoveBoldWhereWrapped(Text& label, const std::string& word) {
  bool hasFoundAny = false;
  for (const Occurrence& found : BoldOccurrences(label, word)) {
    const bool wraps = found.first.line != found.last.line;
    if (!wraps) continue;
    std::string withoutBold = label.GetText();
    withoutBold.replace(found.byte, InBold(word).size(), word);
    label.SetText(withoutBold);
    hasFoundAny = true;
  }
  return hasFoundAny;
}

}  // namespace TextGlossary

// The layout remembers which terms are in bold, and also which of them already have a toggle.
void CEText::ApplyGlossaryTerms() {
  using namespace TextGlossary;
  if (!overlay) return;
  Text& label = *text->object->Get<Text>();
  Layout& layout = *Parent()->Parent();
  const std::vector<Term> terms = Candidates(Page().glossaryData.data, layout);
  for (const Ref<SceneObject>& toggle : overlay->Children()) Destroy(toggle);
  label.SetText(WithTermsInBold(label.GetText(), terms, layout.glossaryMatches));

  for (const Term& entry : terms) {
    const bool wasWrapped = RemoveBoldWhereWrapped(label, entry.term);
    if (wasWrapped) std::erase(layout.glossaryMatches, entry.term);  // leaves the term for a later text
  }

  AddGlossaryToggles(terms);  // last, because each change to the text can move the words
}

void CEText::AddGlossaryToggles(const std::vector<GlossaryData::GlossaryTerm>& terms) {
  using namespace TextGlossary;
  Text& label = *text->object->Get<Text>();
  Layout& layout = *Parent()->Parent();
  for (const Term& entry : terms) {
    for (const Occurrence& found : BoldOccurrences(label, entry.term)) {
      const Ref<GlossaryToggle> toggle = Instantiate<GlossaryToggle>(spaceTemplate, overlay.Get());
      toggle->term = entry;
      PlaceOverText(*toggle->object, found.first.box, found.last.box);
      layout.appliedGlossaryMatches.push_back(entry.term);
    }
  }
}

void CEText::PlaceOverText(SceneObject& toggle, const Rect& first, const Rect& last) const {
  const Rect letters = Rect::FromEdges(first.Left(), first.Bottom(), last.Right(), first.Top());
  toggle.SetSize(letters.Size());
  toggle.SetLocalPosition(text->object->ConvertPointTo(*toggle.Parent(), letters.Centre()));
}
