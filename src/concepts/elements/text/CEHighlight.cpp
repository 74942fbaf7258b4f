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

// Removes the colour from an entry such as "ones[orange]", and returns it. If the entry has none, returns `usualColor`.
static std::string TakeColor(std::string& entry, const std::string& usualColor) {
  std::string color = usualColor;
  for (const auto& [key, line] : BrandColor::highlightUnderlineColors) {
    const std::string suffix = "[" + key + "]";
    if (!entry.contains(suffix)) continue;
    entry = Chars::ReplaceAll(entry, suffix, "");
    color = key;
  }
  return color;
}

// Returns the name of the colour for phrases that don't have their own. The record only contains its red, green and
// blue.
static std::string UsualColor(const CDColor& recorded) {
  constexpr float rounding = 1e-3f;
  const Color orange = BrandColor::highlightOrange;
  const float distance = std::hypot(recorded.r - orange.r, recorded.g - orange.g, recorded.b - orange.b);
  return distance < rounding ? "orange" : "blue";
}

// The match text looks like "tens|ones[orange]".
void CEHighlight::FindPhrases() {
  const std::u32string visibleText = ParseMarks(text->GetText(), /*parseMarks=*/true).characters;
  for (std::string entry : Chars::Split(record.matchText, "|")) {
    const std::string color = TakeColor(entry, UsualColor(record.fillColor));
    AddPhrases(visibleText, Chars::ToCodePoints(entry), color);
  }
}

// If two phrases overlap, the earlier entry wins.
void CEHighlight::AddPhrases(const std::u32string& visibleText, const std::u32string& wanted,
                             const std::string& color) {
  if (wanted.empty()) return;
  size_t first = visibleText.find(wanted);
  while (first != visibleText.npos) {
    const size_t end = first + wanted.size();
    auto overlaps = [&](const Phrase& other) { return other.first < end && first < other.end; };
    if (std::ranges::none_of(phrases, overlaps)) phrases.push_back({.first = first, .end = end, .color = color});
    first = visibleText.find(wanted, end);
  }
}

// Returns the length of the markup that begins at this index, or 0 if this is a visible character.
static size_t MarkupLengthAt(const std::u32string& written, size_t index) {
  if (written[index] != '<') return 0;
  const size_t close = written.find('>', index);
  if (close == written.npos) return 0;
  const size_t length = close - index + 1;
  const std::string candidate = Chars::FromCodePoints(written.substr(index, length));
  const bool isMarkup = ParseMarks(candidate, /*parseMarks=*/true).characters.empty();
  return isMarkup ? length : 0;
}

static std::string UnderlineStart(const Color& line) {
  return fmt::format("<b><u color=#{:02X}{:02X}{:02X}>", std::lround(line.r * 255), std::lround(line.g * 255),
                     std::lround(line.b * 255));
}

// Marks all phrases in one pass, keeping the markup that the text already has.
void CEHighlight::UnderlinePhrases() {
  const std::u32string written = Chars::ToCodePoints(text->GetText());
  std::string marked;
  size_t visibleIndex = 0;  // counts the characters without markup, as phrases do
  for (size_t i = 0; i < written.size(); i++) {
    const size_t markupLength = MarkupLengthAt(written, i);
    if (markupLength > 0) {
      marked += Chars::FromCodePoints(written.substr(i, markupLength));
      i += markupLength - 1;
      continue;
    }

    const auto begun = std::ranges::find(phrases, visibleIndex, &Phrase::first);
    if (begun != phrases.end()) marked += UnderlineStart(BrandColor::highlightUnderlineColors.At(begun->color));
    marked += Chars::FromCodePoint(written[i]);
    visibleIndex++;
    const bool endsPhrase = std::ranges::count(phrases, visibleIndex, &Phrase::end) > 0;
    if (endsPhrase) marked += "</u></b>";
  }
  text->SetText(marked);
}

// A phrase that continues on the next line gets a toggle on each line.
void CEHighlight::GenerateTouchSpaces() {
  for (const Ref<SceneObject>& toggle : underlay->Children()) Destroy(toggle);
  const std::vector<TextCharacter>& characters = text->object->Get<Text>()->Layout().Characters();
  for (const Phrase& phrase : phrases) {
    const size_t end = std::min(phrase.end, characters.size());
    size_t firstOnLine = phrase.first;
    for (size_t i = phrase.first; i < end; i++) {
      const bool isLastOnLine = i + 1 == end || characters[i + 1].line != characters[i].line;
      if (!isLastOnLine) continue;
      const Ref<HighlightToggle> toggle = Instantiate<HighlightToggle>(toggleAreaTemplate, underlay.Get());
      toggle->color = phrase.color;
      toggle->underline->SetColor(BrandColor::highlightUnderlineColors.At(phrase.color));
      PlaceOverText(*toggle->object, characters[firstOnLine].box, characters[i].box);
      firstOnLine = i + 1;
    }
  }
}

// --- Toggling a phrase

// Each channel contains the patches of one colour.
static void ShowOnlyChannel(const SceneObject& channels, const std::string& color) {
  for (const Ref<SceneObject>& channel : channels.Children()) {
    const bool isShown = channel->name == color;
    channel->SetActive(isShown);
    if (isShown) continue;
    // Also turn off the patches of hidden colours. Otherwise, the next tap on their phrase wouldn't show them.
    for (const Ref<SceneObject>& patch : channel->Children()) patch->SetActive(false);
  }
}

void HighlightToggle::Toggle() {
  const ScrollingConceptManager& page = *ConceptConstants::ConceptManager();
  for (const Ref<HighlightToggle>& toggle : page.page->GetAllInSubtree<HighlightToggle>())
    toggle->background->SetOpacity(0);
  ShowOnlyChannel(*page.highlights, color);

  const Ref<SceneObject> ownChannel = page.highlights->Find(color);
  if (!ownChannel) return;
  const std::vector<Ref<SceneObject>> patches = HighlightsInOwnSection(*ownChannel);
  if (patches.empty()) return;
  const bool show = !patches.front()->ActiveSelf();
  for (const Ref<SceneObject>& patch : patches) patch->SetActive(show);
  if (show) background->SetColor(BrandColor::highlightColors.At(color));  // these colours are opaque
  Input::IgnoreSecondTap();                                               // a second tap would undo the first
}

// The section reaches from the nearest heading or break above the phrase to the nearest one below it.
std::vector<Ref<SceneObject>> HighlightToggle::HighlightsInOwnSection(const SceneObject& channel) const {
  const ScrollingConceptManager& page = *ConceptConstants::ConceptManager();
  const float ownY = page.PageY(*object);
  float sectionTop = std::numeric_limits<float>::max();
  float sectionBottom = -sectionTop;
  for (const Ref<CLSection>& section : page.page->GetAllInSubtree<CLSection>(true)) {
    const float y = page.SectionPageY(*section);
    const bool isBelowPhrase = y < ownY;
    if (isBelowPhrase) sectionBottom = std::max(sectionBottom, y);
    else sectionTop = std::min(sectionTop, y);
  }

  std::vector<Ref<SceneObject>> patches = channel.Children();
  std::erase_if(patches, [&](const Ref<SceneObject>& patch) {
    const float y = page.PageY(*patch);
    return y <= sectionBottom || y >= sectionTop;
  });
  return patches;
}
