#include "concepts/elements/text/CEHighlight.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <limits>

#include "concepts/scrolling/Kinds.h"
#include "concepts/scrolling/ScrollingConceptManager.h"
#include "concepts/scrolling/layouts/CLSection.h"
#include "core/colours/BrandColor.h"
#include "engine/input/Pointer.h"
#include "engine/text/TextMarks.h"
#include "engine/values/Chars.h"

COMPONENT(HighlightToggle)
COMPONENT(CEHighlight)
ELEMENT_KIND("highlight", "concepts/CEHighlight")

// --- The text

void CEHighlight::SetUpProperties() {
  CEText::SetUpProperties();
  FindPhrases();
  UnderlinePhrases();
  GenerateTouchSpaces();
}

// Turning glossary terms bold moves the phrases, so their toggles must be made again.
void CEHighlight::ApplyGlossaryTerms() {
  CEText::ApplyGlossaryTerms();
  GenerateTouchSpaces();
}

// The match text looks like "tens|ones[orange]". If two phrases overlap, the earlier entry wins.
void CEHighlight::FindPhrases() {
  const Color orange = BrandColor::highlightOrange;
  const CDColor& fill = record.fillColor;
  const bool isOrange = std::hypot(fill.r - orange.r, fill.g - orange.g, fill.b - orange.b) < 1e-3f;
  const std::u32string visible = ParseMarks(text->GetText(), true).characters;
  for (std::string entry : Chars::Split(record.matchText, "|")) {
    std::string color = isOrange ? "orange" : "blue";
    for (const auto& [key, line] : BrandColor::highlightUnderlineColors) {
      if (!entry.contains("[" + key + "]")) continue;
      entry = Chars::ReplaceAll(entry, "[" + key + "]", "");
      color = key;
    }
    const std::u32string wanted = Chars::ToCodePoints(entry);
    if (wanted.empty()) continue;
    for (size_t at = visible.find(wanted); at != visible.npos; at = visible.find(wanted, at + wanted.size())) {
      auto overlaps = [&](const Phrase& other) { return other.first < at + wanted.size() && at < other.end; };
      if (std::ranges::none_of(phrases, overlaps)) phrases.push_back({at, at + wanted.size(), color});
    }
  }
}

// Marks all phrases in one pass, keeping the markup that the text already has.
void CEHighlight::UnderlinePhrases() {
  const std::u32string written = Chars::ToCodePoints(text->GetText());
  std::string marked;
  for (size_t at = 0, place = 0; at < written.size(); at++) {
    if (const size_t close = written.find('>', at); written[at] == '<' && close != written.npos) {
      const std::string mark = Chars::FromCodePoints(written.substr(at, close - at + 1));
      if (ParseMarks(mark, true).characters.empty()) {
        marked += mark;
        at = close;
        continue;
      }
    }
    if (auto begun = std::ranges::find(phrases, place, &Phrase::first); begun != phrases.end()) {
      const Color& line = BrandColor::highlightUnderlineColors.At(begun->color);
      marked += fmt::format("<b><u color=#{:02X}{:02X}{:02X}>", std::lround(line.r * 255), std::lround(line.g * 255),
                            std::lround(line.b * 255));
    }
    marked += Chars::FromCodePoint(written[at]);
    if (std::ranges::count(phrases, ++place, &Phrase::end)) marked += "</u></b>";
  }
  text->SetText(marked);
}

// A phrase that continues on the next line gets a toggle on each line.
void CEHighlight::GenerateTouchSpaces() {
  for (const Ref<SceneObject>& toggle : underlay->Children()) Destroy(toggle);
  const std::vector<TextCharacter>& characters = text->object->Get<Text>()->Layout().Characters();
  for (const Phrase& phrase : phrases) {
    const size_t end = std::min(phrase.end, characters.size());
    for (size_t first = phrase.first, last = first; last < end; last++) {
      if (last + 1 < end && characters[last + 1].line == characters[first].line) continue;
      Ref<HighlightToggle> toggle = Instantiate<HighlightToggle>(toggleAreaTemplate, underlay.Get());
      toggle->color = phrase.color;
      toggle->underline->SetColor(BrandColor::highlightUnderlineColors.At(phrase.color));
      PlaceOverText(*toggle->object, characters[first].box, characters[last].box);
      first = last + 1;
    }
  }
}

// --- Toggling a phrase

void HighlightToggle::Toggle() {
  const ScrollingConceptManager& page = *ConceptConstants::ConceptManager();
  for (const Ref<HighlightToggle>& toggle : page.page->GetAllInSubtree<HighlightToggle>())
    toggle->background->SetOpacity(0);
  // Also turns off the patches of hidden colours. Otherwise, the next tap on their phrase wouldn't show them.
  for (const Ref<SceneObject>& other : page.highlights->Children()) {
    other->SetActive(other->name == color);
    if (other->ActiveSelf()) continue;
    for (const Ref<SceneObject>& patch : other->Children()) patch->SetActive(false);
  }
  Ref<SceneObject> channel = page.highlights->Find(color);
  const auto patches = channel ? HighlightsInOwnSection(*channel) : std::vector<Ref<SceneObject>>();
  if (patches.empty()) return;
  const bool show = !patches.front()->ActiveSelf();
  for (const Ref<SceneObject>& patch : patches) patch->SetActive(show);
  if (show) background->SetColor(BrandColor::highlightColors.At(color));
  Input::IgnoreSecondTap();  // a second tap would undo the first
}

std::vector<Ref<SceneObject>> HighlightToggle::HighlightsInOwnSection(const SceneObject& channel) const {
  const ScrollingConceptManager& page = *ConceptConstants::ConceptManager();
  const float own = page.PageY(*object);
  float upper = std::numeric_limits<float>::max(), lower = -upper;
  for (const Ref<CLSection>& section : page.page->GetAllInSubtree<CLSection>(true)) {
    const float height = page.SectionPageY(*section);
    if (height < own) lower = std::max(lower, height);
    else upper = std::min(upper, height);
  }
  std::vector<Ref<SceneObject>> patches = channel.Children();
  std::erase_if(patches, [&](const Ref<SceneObject>& patch) {
    return page.PageY(*patch) <= lower || page.PageY(*patch) >= upper;
  });
  return patches;
}
