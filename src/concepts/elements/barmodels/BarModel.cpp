#include "concepts/elements/barmodels/BarModel.h"

#include "concepts/scrolling/Fraction.h"
#include "concepts/scrolling/ScrollingConceptManager.h"
#include "concepts/scrolling/around/TBButton.h"
#include "core/colours/BrandColor.h"
#include "engine/values/Chars.h"
#include "localisation/ILocalizationManager.h"

COMPONENT(LabelReceiver)
COMPONENT(BarCaption)
COMPONENT(BarModel)
COMPONENT(BarModelPart)
COMPONENT(BarModelBar)
COMPONENT(BarModelLabel)

void BarCaption::SetText(const std::string& plain) {
  constexpr float hiddenLabelWidth = 80, minWidth = 65, maxWidth = 800, rim = 10;
  label->SetText(ScrollingConceptManager::FormatAsLatex(plain));
  label->SetFontSize(plain.contains('/') ? 28 : 32);
  const float width = plain == "?" ? hiddenLabelWidth : std::clamp(label->PreferredSize().x + 30, minWidth, maxWidth);
  object->SetWidth(width + rim);
  std::vector<Vec2> outline = OutlineOf(RoundedRect(labelBackground->object->LocalRect(), 16), 6);
  outline.push_back(outline.front());
  dottedBorder->SetPoints(std::move(outline));
}

// --- Shared by all pieces

void BarModel::SetCustomLabel(const std::string& text) {
  customLabel = text.contains('/') ? Chars::Trim(text) : text;
  if (text.contains('/') && Fraction(customLabel).HasErrorValue()) customLabel.clear();
}

std::string BarModel::FormatWithUnit(float value) const {
  return TBButton::WithUnit(ILocalizationManager::CurrentCulture().FormatNumber(value), symbol);
}

std::string BarModel::AnswerText() const {
  return customLabel.empty() ? ILocalizationManager::CurrentCulture().FormatNumber(currentValue) : customLabel;
}

std::string BarModel::LabelOrValue() const { return customLabel.empty() ? FormatWithUnit(currentValue) : customLabel; }

std::string BarModel::CaptionText() const {
  if (!placed.empty()) return placed;
  return AcceptsValue() ? "?" : showing || fillByUser ? LabelOrValue() : "";
}

bool BarModel::HoveringOver() const {
  return std::ranges::any_of(object->GetAllInSubtree<LabelReceiver>(),
                             [](const Ref<LabelReceiver>& receiver) { return receiver->pointerInBounds; });
}

void BarModel::Place(const std::string& text, int from) {
  placed = text;
  source = from;
  correct = text == TBButton::WithUnit(AnswerText(), symbol);
  changedSinceCheck = true;
  Redraw();
}

void BarModel::Grade() {
  graded = correct;
  markedIncorrect = !correct;
  changedSinceCheck = false;
  Redraw();
}

void BarModel::Reset() {
  if (graded) return;
  placed.clear();
  source = -1;
  correct = markedIncorrect = changedSinceCheck = false;
  Redraw();
}

void BarModel::Redraw() {
  const bool isMarked = graded || markedIncorrect;
  const bool hasBorder = changedSinceCheck || (HasBoxedCaption() && !fillByUser && !isMarked);
  for (const Ref<BarCaption>& caption : object->GetAllInSubtree<BarCaption>(true)) {
    caption->SetText(CaptionText());
    caption->labelBackground->object->SetActive(hasBorder || (HasBoxedCaption() && isMarked));
    caption->labelBorder->SetActive(hasBorder);
    caption->dottedBorder->object->SetActive(IsMissingValue());
    caption->correctIcon->SetActive(graded);
    caption->incorrectIcon->SetActive(markedIncorrect);
  }
  if (isMarked) Paint(graded ? Color(BrandColor::BarModelGreen) : Color::Hex(0xEEEEEE));
  else Paint({});
}

// --- Parts and bars

void BarModelPart::SetColorByName(const std::string& name) {
  using namespace BrandColor;
  constexpr std::pair<std::string_view, Color32> palette[] = {
      {"green", BarModelGreen},   {"yellow", BarModelYellow}, {"light yellow", BarModelLightYellow},
      {"orange", BarModelOrange}, {"blue", BarModelBlue},     {"light blue", BarModelLightBlue},
      {"purple", BarModelPurple}};
  fillColor = BarModelLightPurple;
  for (const auto& [known, colour] : palette) {
    if (known == Culture::Invariant().Lower(name)) fillColor = colour;
  }
}

void BarModelPart::SetSize(Vec2 size, int cells) {
  constexpr float gap = 4;
  for (const Ref<SceneObject>& old : object->Children()) Destroy(old);
  object->SetSize(size);
  const float pitch = (size.x + gap) / cells;
  for (int i = 0; i < cells; i++) {
    Ref<SceneObject> cell = Instantiate(part, object.Get());
    cell->SetSize({std::max(pitch - gap, 1.f), size.y});
    cell->SetLocalPosition({i * pitch + cell->Width() / 2, 0});
  }
}

void BarModelPart::Paint(std::optional<Color> mark) {
  for (const Ref<SceneObject>& cell : object->Children()) cell->Get<Graphic>()->SetColor(mark.value_or(fillColor));
}

std::string BarModelBar::LabelOrValue() const {
  if (customLabel.empty()) return FormatWithUnit(currentValue / numberOfParts);
  if (!customLabel.contains('/') || fillByUser || numberOfParts == 1) return customLabel;
  const Fraction whole(customLabel);
  return fmt::format("{}/{}", whole.Numerator, int64_t(whole.Denominator) * numberOfParts);
}

// --- Labels

void BarModelLabel::Span(Vec2 from, Vec2 to, Vec2 outwards) {
  constexpr float foot = 8, depth = 10;
  constexpr int segments = 6;
  side = outwards;
  object->SetLocalPosition(Lerp(from, to, 0.5f));
  object->SetActive(currentValue != 0);

  // Half a curly bracket, from its end to its point; the other half is its mirror image.
  const float half = Distance(from, to) / 2, curl = std::min(depth, half / 2);
  std::vector<Vec2> curve, points;
  for (int i = 0; i <= segments; i++) {
    const float angle = std::numbers::pi_v<float> / 2 * i / segments;
    curve.emplace_back(half - curl + curl * std::cos(angle), foot + depth * std::sin(angle));
  }
  for (int i = 0; i <= segments; i++) {
    const float angle = std::numbers::pi_v<float> / 2 * i / segments;
    curve.emplace_back(curl - curl * std::sin(angle), foot + 2 * depth - depth * std::cos(angle));
  }
  const Vec2 along(outwards.y, outwards.x);
  for (Vec2 point : curve) points.push_back(along * point.x + outwards * point.y);
  for (int i = std::ssize(curve) - 2; i >= 0; i--) points.push_back(along * -curve[i].x + outwards * curve[i].y);
  bracket->SetPoints(std::move(points));
}

void BarModelLabel::Paint(std::optional<Color> mark) {
  const float clear = bracket->object->ActiveSelf() ? 32 : 8;
  SceneObject& caption = *Caption()->object;
  caption.SetLocalPosition(side * (caption.Size() / 2 + Vec2(clear, clear)));
  Caption()->labelBackground->SetColor(mark.value_or(BrandColor::BarModelLightYellow));
}
