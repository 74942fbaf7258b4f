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
  Input::IgnoreSecondTap();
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
  for (size_t at = text.find("<b>"); at != text.npos; at = text.find("<b>", at + 1)) {
    if (std::string_view(text).substr(at + 3, text.find("</b>", at) - at - 3).contains(word)) return true;
  }
  return false;
}

// Each term is replaced by a placeholder until all have been found, so that shorter terms don't match inside it.
std::string WithTermsInBold(std::string text, const std::vector<Term>& terms, std::vector<std::string>& matches) {
  auto placeholder = [](size_t index) { return fmt::format("\1{}\1", index); };
  const size_t first = matches.size();
  for (const Term& entry : terms) {
    if (!ContainsIsolatedTerm(text, entry.term) || IsInBold(text, entry.term)) continue;
    if (std::ranges::count(matches, entry.term)) continue;
    text = ReplaceOnceIfIsolated(text, entry.term, placeholder(matches.size()));
    matches.push_back(entry.term);
  }
  for (size_t i = first; i < matches.size(); i++) text = ReplaceOnce(text, placeholder(i), InBold(matches[i]));
  return text;
}

struct Occurrence {
  size_t byte;
  TextCharacter first, last;
};

// Finds the word wherever it's bold. Returns the last one first, so that replacing it doesn't move the others.
std::vector<Occurrence> BoldOccurrences(Text& label, const std::string& word) {
  const std::string &text = label.GetText(), bold = InBold(word);
  std::vector<Occurrence> found;
  for (size_t at = text.find(bold); at != text.npos; at = text.find(bold, at + 1)) {
    const auto& characters = label.Layout().Characters();
    const size_t first = ParseMarks(text.substr(0, at), true).characters.size(), last = first + Chars::Length(word) - 1;
    if (last < characters.size()) found.insert(found.begin(), {at, characters[first], characters[last]});
  }
  return found;
}

}  // namespace TextGlossary

void CEText::ApplyGlossaryTerms() {
  using namespace TextGlossary;
  if (!overlay) return;
  Text& label = *text->object->Get<Text>();
  Layout& layout = *Parent()->Parent();
  const std::vector<Term> terms = Candidates(Page().glossaryData.data, layout);
  for (const Ref<SceneObject>& toggle : overlay->Children()) Destroy(toggle);
  label.SetText(WithTermsInBold(label.GetText(), terms, layout.glossaryMatches));

  // If a term wraps onto a second line, leave it for a later text element, because a toggle can't cover two lines.
  for (const Term& entry : terms) {
    for (const Occurrence& found : BoldOccurrences(label, entry.term)) {
      if (found.first.line == found.last.line) continue;
      label.SetText(std::string(label.GetText()).replace(found.byte, InBold(entry.term).size(), entry.term));
      std::erase(layout.glossaryMatches, entry.term);
    }
  }
  for (const Term& entry : terms) {
    for (const Occurrence& found : BoldOccurrences(label, entry.term)) {
      Ref<GlossaryToggle> toggle = Instantiate<GlossaryToggle>(spaceTemplate, overlay.Get());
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
