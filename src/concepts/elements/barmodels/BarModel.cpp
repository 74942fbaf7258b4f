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

static constexpr char missingValueCaption[] = "?";

void BarCaption::SetText(const std::string& plain) {
  constexpr float missingValueWidth = 80, rim = 10;
  label->SetText(ScrollingConceptManager::FormatAsLatex(plain));
  label->SetFontSize(plain.contains('/') ? 28 : 32);

  const bool isValueMissing = plain == missingValueCaption;
  const float width = isValueMissing ? missingValueWidth : WidthOfText();
  object->SetWidth(width + rim);
  DrawDottedBorder();
}

float BarCaption::WidthOfText() const {
  constexpr float minWidth = 65, maxWidth = 800, padding = 30;
  return std::clamp(label->PreferredSize().x + padding, minWidth, maxWidth);
}

void BarCaption::DrawDottedBorder() {
  std::vector<Vec2> outline = OutlineOf(RoundedRect(labelBackground->object->LocalRect(), 16), 6);
  outline.push_back(outline.front());  // closes the line
  dottedBorder->SetPoints(std::move(outline));
}

// --- Shared by all pieces

void BarModel::SetCustomLabel(const std::string& text) {
  const bool isFraction = text.contains('/');
  const std::string fraction = Chars::Trim(text);
  if (!isFraction) customLabel = text;
  else if (Fraction(fraction).HasErrorValue()) customLabel = "";
  else customLabel = fraction;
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
  if (AcceptsValue()) return missingValueCaption;
  return showing || fillByUser ? LabelOrValue() : "";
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
  correct = false;
  markedIncorrect = false;
  changedSinceCheck = false;
  Redraw();
}

void BarModel::Redraw() {
  const bool isMarked = graded || markedIncorrect;
  const bool isFixedLabel = HasBoxedCaption() && !fillByUser;
  // A value that the child has placed has a border until it's checked. Missing values have a dotted one instead.
  const bool hasBorder = changedSinceCheck || (isFixedLabel && !isMarked);
  const bool hasBackground = hasBorder || (HasBoxedCaption() && isMarked);
  for (const Ref<BarCaption>& caption : object->GetAllInSubtree<BarCaption>(true)) {
    caption->SetText(CaptionText());
    caption->labelBackground->object->SetActive(hasBackground);
    caption->labelBorder->SetActive(hasBorder);
    caption->dottedBorder->object->SetActive(IsMissingValue());
    caption->correctIcon->SetActive(graded);
    caption->incorrectIcon->SetActive(markedIncorrect);
  }

  if (graded) Paint(BrandColor::BarModelGreen);
  else if (markedIncorrect) Paint(Color::Hex(0xEEEEEE));
  else Paint({});
}

// --- Parts and bars

void BarModelPart::SetColorByName(const std::string& name) {
  using namespace BrandColor;
  constexpr std::pair<std::string_view, Color32> palette[] = {
      {"green", BarModelGreen},   {"yellow", BarModelYellow}, {"light yellow", BarModelLightYellow},
      {"orange", BarModelOrange}, {"blue", BarModelBlue},     {"light blue", BarModelLightBlue},
      {"purple", BarModelPurple}};
  const std::string wanted = Culture::Invariant().Lower(name);
  fillColor = BarModelLightPurple;
  for (const auto& [known, colour] : palette) {
    if (known == wanted) fillColor = colour;
  }
}

void BarModelPart::SetSize(Vec2 size, int cells) {
  constexpr float gap = 4;
  for (const Ref<SceneObject>& old : object->Children()) Destroy(old);
  object->SetSize(size);

  const float pitch = (size.x + gap) / cells;  // there is no gap after the last cell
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
  const bool isAnswer = fillByUser;  // the label is also on a button in the toolbox, so it stays as it is
  const bool isSharedFraction = customLabel.contains('/') && !isAnswer && numberOfParts != 1;
  if (!isSharedFraction) return customLabel;
  const Fraction whole(customLabel);  // for example, each half of "3/4" is "3/8"
  return fmt::format("{}/{}", whole.Numerator, int64_t(whole.Denominator) * numberOfParts);
}

// --- Labels

// Returns half of a curly bracket, from its end to its point. x is the distance from the middle, and y goes outwards.
static std::vector<Vec2> HalfOfCurlyBracket(float length) {
  constexpr float foot = 8, depth = 10;
  constexpr int segments = 6;
  auto angleAt = [](int i) { return std::numbers::pi_v<float> / 2 * i / segments; };
  const float curl = std::min(depth, length / 2);
  std::vector<Vec2> curve;
  // Two quarter circles: the first bends from the end into the straight part, and the second from there to the point.
  for (int i = 0; i <= segments; i++)
    curve.emplace_back(length - curl + curl * std::cos(angleAt(i)), foot + depth * std::sin(angleAt(i)));
  for (int i = 0; i <= segments; i++)
    curve.emplace_back(curl - curl * std::sin(angleAt(i)), foot + 2 * depth - depth * std::cos(angleAt(i)));
  return curve;
}

void BarModelLabel::Span(Vec2 from, Vec2 to, Vec2 outwards) {
  side = outwards;
  object->SetLocalPosition(Lerp(from, to, 0.5f));
  object->SetActive(currentValue != 0);  // a label for nothing has nothing to span

  const std::vector<Vec2> half = HalfOfCurlyBracket(Distance(from, to) / 2);
  const Vec2 along(outwards.y, outwards.x);  // at right angles to `outwards`, which is horizontal or vertical
  std::vector<Vec2> points;
  for (Vec2 point : half) points.push_back(along * point.x + outwards * point.y);
  // The other half is the mirror image. Both share the point in the middle.
  for (int i = std::ssize(half) - 2; i >= 0; i--) points.push_back(along * -half[i].x + outwards * half[i].y);
  bracket->SetPoints(std::move(points));
}

void BarModelLabel::Paint(std::optional<Color> mark) {
  PlaceCaption();
  Caption()->labelBackground->SetColor(mark.value_or(BrandColor::BarModelLightYellow));
}

// The caption's size, and so its position, changes with its text.
void BarModelLabel::PlaceCaption() {
  const float distance = bracket->object->ActiveSelf() ? 32 : 8;
  SceneObject& caption = *Caption()->object;
  caption.SetLocalPosition(side * (caption.Size() / 2 + Vec2(distance, distance)));
}
