#include "concepts/paged/elements/ConceptElement.h"

#include <optional>

#include "concepts/paged/PagedConceptManager.h"
#include "concepts/paged/elements/ACUILine.h"
#include "concepts/paged/elements/ACUISocket.h"
#include "concepts/paged/elements/ElementSizes.h"
#include "core/Util.h"
#include "core/colours/BrandColor.h"
#include "engine/drawing/graphics/Effects.h"
#include "engine/drawing/graphics/Image.h"
#include "engine/ui/Groups.h"

COMPONENT(ConceptElement)

static std::optional<Color> ExplanationColour(const std::string& key) {
  const auto found = BrandColor::explanationColors.find(key);
  return found == BrandColor::explanationColors.end() ? std::nullopt : std::optional(found->second);
}

// --- All kinds

// Coordinates are rounded to whole units, and halves to the nearest even number.
void ConceptElement::SetXPosition(float x) { object->SetLocalPosition({std::nearbyint(x), object->LocalPosition().y}); }
void ConceptElement::SetYPosition(float y) { object->SetLocalPosition({object->LocalPosition().x, std::nearbyint(y)}); }

void ConceptElement::SetColor(const std::string& key) {
  const auto colour = ExplanationColour(key);
  if (!colour) return;
  switch (type) {
    case Kind::Text:
    case Kind::Image:
    case Kind::Bracket: return object->Get<Graphic>()->SetColor(*colour);
    case Kind::Box:
    case Kind::Linking: return object->Find("Fill")->Get<Graphic>()->SetColor(*colour);
    case Kind::Line:
    case Kind::Fraction:
      for (const Ref<Graphic>& part : object->GetAllInSubtree<Graphic>(true)) part->SetColor(*colour);
      return;
    case Kind::PickerWheel: return ApplyWheelColours();
    case Kind::Jigsaw: return SetJigsawColour(key);
    case Kind::Numberline: return;
  }
}

// A label without speech or events lets touches through to whatever is behind it.
void ConceptElement::SetAudioKeys(std::vector<std::string> keys) {
  audioKeys = std::move(keys);
  object->Get<Group>()->catchesTouches = !audioKeys.empty() || !eventTag.empty();
}

void ConceptElement::SetVisible(bool visible) { object->Get<Group>()->SetOpacity(visible ? 1 : 0); }
bool ConceptElement::IsVisible() const { return object->Get<Group>()->Opacity() > 0; }

void ConceptElement::StartOver() {
  if (type == Kind::PickerWheel) ScrollToSelectedRow();
  if (type == Kind::Jigsaw) ResetJigsaw();
}

void ConceptElement::Answer(bool isCorrect) { conceptManager->CallEvents(isCorrect ? rightEventTag : wrongEventTag); }

void ConceptElement::OnPointerDown(const PointerEvent&) {
  if (type == Kind::PickerWheel) return conceptManager->ShowPickerModal(this);
  if (!audioKeys.empty()) conceptManager->PlayTTS(audioKeys);
  conceptManager->CallEvents(eventTag);
}

// --- Boxes and pictures

void ConceptElement::SetWidth(float width) {
  if (type == Kind::Text && !fixedWidth) return;  // it's as wide as its text
  object->SetWidth(std::max(width, 1.f));
  if (type == Kind::Bracket) object->Get<ACUIBracket>()->Refresh();
  if (type == Kind::Linking) object->GetInSubtree<ACUISocket>(true)->FitToBox();
}

void ConceptElement::SetHeight(float height) {
  object->SetHeight(height);
  if (type == Kind::Bracket) object->Get<ACUIBracket>()->Refresh();
  if (type == Kind::Linking) object->GetInSubtree<ACUISocket>(true)->FitToBox();
}

void ConceptElement::SetLineThickness(int thickness) {
  const float width = float(thickness);
  const float lineWidth = std::max(width, 1.f);
  if (const auto line = object->GetInSubtree<Line>(true)) line->SetWidth(lineWidth);
  if (type == Kind::Line) object->Get<ACUILine>()->thickness = lineWidth;

  const auto fill = object->Find("Fill");
  if (!fill) return;
  fill->SetOffsetsFromAnchors({.left = width, .right = width, .top = width, .bottom = width});
  fill->Get<Outline>()->SetWidth(width);
  fill->Get<Outline>()->SetEnabled(width > 0);
  // Boxes that the child can press have a raised edge.
  if (const auto edge = object->Find("Edge")) edge->SetActive(width > 0 && !eventTag.empty());
}

void ConceptElement::SetBorderColor(const std::string& key) {
  const auto colour = ExplanationColour(key);
  if (!colour) return;
  object->Find("Fill")->Get<Outline>()->SetColor(*colour);
  if (const auto edge = object->Find("Edge")) edge->Get<Graphic>()->SetColor(*colour);
  if (const auto socket = object->GetInSubtree<ACUISocket>(true)) socket->SetHighlight(*colour);
}

Task<void> ConceptElement::SetSprite(std::string name, int width) {
  if (width > 0) object->SetWidth(float(width));
  object->SetActive(false);
  const Picture picture = co_await Util::LoadConceptImage(name, /*scrollingConcept=*/false);
  const bool isUsable = picture && picture.Size().x > 0;
  if (!isUsable) co_return;

  object->Get<Image>()->SetPicture(picture);
  object->SetHeight(picture.Size().y * object->Width() / picture.Size().x);
  object->SetActive(true);
  conceptManager->RefitPage(*object->Parent());
}

// --- Text

void ConceptElement::SetFontSize(float size) {
  fontSize = std::max(size, 1.f);
  for (const Ref<Text>& text : object->GetAllInSubtree<Text>(true)) text->SetFontSize(std::trunc(fontSize));
  if (type == Kind::PickerWheel) FitWheelToOptions();
}

void ConceptElement::SetText(const std::string& text) {
  object->Get<Text>()->SetText(text);
  object->Get<Text>()->catchesTouches = true;
}

void ConceptElement::SetFixedWidth(bool fixed) {
  fixedWidth = fixed;
  object->Get<Text>()->SetWrap(fixed);
  object->Get<Fitter>()->SetWidth(fixed ? Fit::None : Fit::Preferred);
}

void ConceptElement::SetLeftAlign(bool left) {
  object->Get<Text>()->SetAlign(left ? TextAlign::TopLeft : TextAlign::Top);
}

void ConceptElement::SetLineSpacing(float spacing) {
  lineSpacing = spacing;
  if (type == Kind::Fraction) SizeFractionParts();
  else object->Get<Text>()->SetLineHeight(paged::textLineHeight * spacing);
}

// --- Fractions

class PagedFraction : public Component {
 public:
  Ref<Text> integer, numerator, denominator;
  Ref<Column> stack;  // the numerator, the bar and the denominator
  Ref<SceneObject> bar;

  FIELDS(integer, numerator, denominator, stack, bar)
};
COMPONENT(PagedFraction)

void ConceptElement::SetNumerator(const std::string& text) { object->Get<PagedFraction>()->numerator->SetText(text); }
void ConceptElement::SetDenominator(const std::string& text) {
  object->Get<PagedFraction>()->denominator->SetText(text);
}

void ConceptElement::SetInteger(const std::string& text) {
  const Ref<Text> integer = object->Get<PagedFraction>()->integer;
  integer->SetText(text);
  integer->object->SetActive(!text.empty());
}

void ConceptElement::SizeFractionParts() {
  const PagedFraction& fraction = *object->Get<PagedFraction>();
  const float widest = std::max(fraction.numerator->PreferredSize().x, fraction.denominator->PreferredSize().x);
  fraction.bar->SetSize({widest + fontSize, fontSize * 0.1f});
  fraction.stack->SetGap(lineSpacing);
  fraction.integer->object->SetHeight(fontSize * 2.5f);
  fraction.integer->SetFontSize(paged::WholeNumberFontSize(fontSize, lineSpacing));
}
