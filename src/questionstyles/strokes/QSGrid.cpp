#include "questionstyles/strokes/QSGrid.h"

#include <stdexcept>

#include "core/colours/BrandColor.h"
#include "core/helpers/StringExtensions.h"
#include "engine/drawing/graphics/Group.h"
#include "engine/drawing/graphics/UIRoundedRect.h"
#include "engine/input/CancelledTouches.h"
#include "engine/tasks/Waits.h"
#include "engine/text/Text.h"
#include "engine/values/Log.h"
#include "engine/values/Pattern.h"
#include "engine/values/Random.h"
#include "questionstyles/QTemplate.h"

namespace coordinates {

constexpr float animationTime = 1;

static const NamedList<Color> colors = {{"yellow", BrandColor::Yellow},
                                        {"purple", BrandColor::Purple},
                                        {"pink", BrandColor::SetSaturation(BrandColor::Red, 0.6f)},
                                        {"blue", BrandColor::SetSaturation(BrandColor::LightBlue, 0.6f)},
                                        {"black", BrandColor::EmergencyBlack}};
static const NamedList<std::string> colorMap = {
    {"aqua", "yellow"}, {"orange", "yellow"}, {"green", "purple"}, {"turquoise", "blue"}, {"red", "pink"}};

static std::string ColorNameOf(const std::string& entry) {
  const std::string name = entry.contains('{') ? Pattern(R"(^.*\{|\}.*$)").Replace(entry, "") : "";
  return colorMap.Find(name) ? colorMap.At(name) : name;
}

static QuestionTheme PaleTintTheme(const Question&) {
  return {.textColor = BrandColor::Black,
          .background = BrandColor::SetSaturation(BrandColor::GetBackgroundColor(), 0.1f)};
}

}  // namespace coordinates

QUESTION_STYLE(QSGrid, {"grid", coordinates::PaleTintTheme})

void QSGrid::LoadQuestion(const Question& question) {
  const std::vector<std::string> rules = QTemplate::Entries(question.d);
  if (rules.size() < 2) throw std::invalid_argument("it does not say what may be drawn");
  allowedMistakes = ParseInt(rules[0]);
  canDrawPoints = rules[1].contains("points");
  canDrawLines = rules[1].contains("lines");

  lattice = coordinates::Lattice::Named(question.c);
  CreateGrid();
  DrawGivenPointsAndLines(question);
  ReadExpectedItems(question);

  ListenToPointer(*canvas, PointerKind::Down, this, [this](const PointerEvent& event) { OnPointerDown(event); });
  ListenToPointer(*canvas, PointerKind::Up, this, [this](const PointerEvent& event) { OnPointerUp(event); });
  ListenToPointer(*canvas, PointerKind::Drag, this, [this](const PointerEvent& event) {
    if (IsInteractionEnabled() && pressedPoint) lineRenderer->SetPoint(1, sheet->CanvasToLocal(event.position));
  });
}

// Skips anything that the child can't draw. Otherwise, they could never finish the question.
void QSGrid::ReadExpectedItems(const Question& question) {
  for (const std::string& entry : QTemplate::Entries(question.a)) {
    const std::optional<coordinates::Item> item = lattice.Read(entry);
    if (item && CanBeDrawn(*item) && !std::ranges::count(givenLines, *item) && !std::ranges::count(correctLines, *item))
      correctLines.push_back(*item);
    else Log::Warning("Question {}: {} cannot be drawn", question.id, entry);
  }
  if (correctLines.empty()) throw std::invalid_argument("there is nothing to draw");
}

// --- The sheet

Vec2 QSGrid::PointPosition(coordinates::Point point) const {
  return gridCellTemplate->Size() * Vec2(point.column, point.row);
}

coordinates::Point QSGrid::PointAt(Vec2 finger) const {
  const Vec2 place = sheet->CanvasToLocal(finger) / gridCellTemplate->Width();
  return {int(std::lround(place.x)), int(std::lround(place.y))};
}

coordinates::Point QSGrid::ClosestGridPoint(Vec2 finger) const {
  const coordinates::Point point = PointAt(finger);
  return {std::clamp(point.column, lattice.lowest.column, lattice.highest.column),
          std::clamp(point.row, lattice.lowest.row, lattice.highest.row)};
}

void QSGrid::CreateGrid() {
  using Axes = coordinates::Lattice::Axes;
  const coordinates::Point first = lattice.axes == Axes::Simple ? coordinates::Point() : lattice.lowest;
  for (int row = first.row; row < lattice.highest.row; ++row)
    for (int column = first.column; column < lattice.highest.column; ++column)
      Duplicate(*gridCellTemplate, cells.Get())->SetLocalPosition(PointPosition({column, row}));

  simpleAxis->SetActive(lattice.axes == Axes::Simple);
  quadAxis->SetActive(lattice.axes == Axes::FourQuadrants);
  if (lattice.axes != Axes::None) NumberAxes(lattice.axes == Axes::Simple ? first : coordinates::Point{6, 4});
}

void QSGrid::NumberAxes(coordinates::Point origin) {
  auto write = [this](int number, coordinates::Point point, Vec2 pivot) {
    Ref<SceneObject> label = Duplicate(*labelTemplate, labels.Get());
    label->Get<Text>()->SetText((number < 0 ? "−" : "") + std::to_string(std::abs(number)));
    label->SetPivot(pivot);
    label->SetLocalPosition(PointPosition(point));
  };
  for (int column = 0; column <= lattice.highest.column; ++column)
    write(column - origin.column, {column, origin.row}, {column == origin.column ? 1 : 0.5f, 1});
  for (int row = 0; row <= lattice.highest.row; ++row)
    if (row != origin.row) write(row - origin.row, {origin.column, row}, {1, 0.5f});
}

// Also picks the colour for the child's own drawings. It's one that the question doesn't name, and is also used for
// given items without a colour.
void QSGrid::DrawGivenPointsAndLines(const Question& question) {
  const std::vector<std::string> entries = QTemplate::Entries(question.b);
  std::vector<std::string> free = {"yellow", "purple", "blue", "pink"};
  for (const std::string& entry : entries) std::erase(free, coordinates::ColorNameOf(entry));
  color = coordinates::colors.At(free.empty() ? "black" : free[Random::Whole(0, int(free.size()))]);

  for (const std::string& entry : entries) {
    const std::optional<coordinates::Item> item = lattice.Read(entry);
    if (!item) {
      Log::Warning("Question {}: {} is not on the grid", question.id, entry);
      continue;
    }
    const Color* named = coordinates::colors.Find(coordinates::ColorNameOf(entry));
    Show(*item, named ? *named : color);
    givenLines.push_back(*item);
  }
}

Ref<SceneObject> QSGrid::Show(const coordinates::Item& item, const Color& itemColor) {
  Ref<SceneObject> drawing = Duplicate(item.IsPoint() ? *pointTemplate : *lineTemplate, drawings.Get());
  const Vec2 from = PointPosition(item.from), to = PointPosition(item.to), middle = (from + to) / 2;
  drawing->SetLocalPosition(middle);
  drawing->Get<Graphic>()->SetColor(itemColor);
  if (!item.IsPoint()) drawing->Get<Line>()->SetPoints({from - middle, to - middle});
  return drawing;
}

// --- Drawing

void QSGrid::OnPointerDown(const PointerEvent& event) {
  pressedPoint.reset();
  if (!IsInteractionEnabled() || PointAt(event.position) != ClosestGridPoint(event.position)) return;
  pressedPoint = PointAt(event.position);
  if (!canDrawLines) return;
  lineFade.Stop();
  lineRenderer->SetColor(color);
  lineRenderer->SetPoints({PointPosition(*pressedPoint), PointPosition(*pressedPoint)});
}

// If a finger slides a little during a tap, the tap counts for the point where it started, even if another one is
// closer by then.
void QSGrid::OnPointerUp(const PointerEvent& event) {
  if (!IsInteractionEnabled() || !pressedPoint) return;
  const float way = Distance(sheet->CanvasToLocal(event.position), sheet->CanvasToLocal(event.pressPosition));
  const bool isTap = way < gridCellTemplate->Width() / 2;
  const coordinates::Item item(*pressedPoint, isTap ? *pressedPoint : ClosestGridPoint(event.position));
  if (CanBeDrawn(item) && !Input::IsCancelled(event)) Draw(item);
  if (canDrawLines) lineFade = Tweens::FadeTo(*lineRenderer, 0, coordinates::animationTime);
}

void QSGrid::Draw(const coordinates::Item& item) {
  if (item.IsPoint()) Input::IgnoreSecondTap();  // a double tap could count as two mistakes
  if (std::ranges::count(givenLines, item) || std::ranges::count(userLines, item)) return;
  const bool isExpected = std::ranges::count(correctLines, item);
  Ref<SceneObject> drawing = Show(item, isExpected || InAssessment() ? color : BrandColor::Red);
  if (item.IsPoint()) drawing->Get<UIRoundedRect>()->SetRingThicknessFraction(0.4f);
  if (!isExpected) return MarkIncorrect(drawing, item.IsPoint());

  userLines.push_back(item);
  if (item.IsPoint()) hollowPoints.push_back(drawing);
  if (userLines.size() == correctLines.size()) MarkCorrect();
}

void QSGrid::MarkIncorrect(const Ref<SceneObject>& drawing, bool isPoint) {
  if (allowedMistakes <= 1) submitStatus = -1;
  else --allowedMistakes;

  Ref<SceneObject> cross = drawing->Find("cross");
  cross->SetActive(true);
  Tween pulse = isPoint ? Tweens::ScaleTo(*drawing, 2, coordinates::animationTime)
                        : Tweens::FadeTo(*cross->Get<Graphic>(), 0, coordinates::animationTime);
  pulse.Loop(3, true).Then(this, [this, drawing] {
    Tweens::FadeTo(*drawing->GetOrAdd<Group>(), 0, coordinates::animationTime).Then(this, [drawing] {
      Destroy(drawing);
    });
  });
}

void QSGrid::MarkCorrect() {
  SetInteractionEnabled(false);
  for (const Ref<SceneObject>& point : hollowPoints) point->Get<UIRoundedRect>()->SetRingThicknessFraction(0);
  After(1.5, this, [this] { submitStatus = 1; });
}
