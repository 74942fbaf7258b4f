#include "questionstyles/strokes/QSGrid.h"

#include <stdexcept>

#include "core/colours/BrandColor.h"
#include "core/helpers/StringExtensions.h"
#include "engine/drawing/graphics/Group.h"
#include "engine/drawing/graphics/UIRoundedRect.h"
#include "engine/tasks/Waits.h"
#include "engine/text/Text.h"
#include "engine/values/Log.h"
#include "engine/values/Pattern.h"
#include "engine/values/Random.h"
#include "questionstyles/parts/Entries.h"

namespace coordinates {

constexpr float animationTime = 1;

static const NamedList<Color> colors = {{"yellow", BrandColor::Yellow},
                                        {"purple", BrandColor::Purple},
                                        {"pink", BrandColor::SetSaturation(BrandColor::Red, 0.6f)},
                                        {"blue", BrandColor::SetSaturation(BrandColor::LightBlue, 0.6f)},
                                        {"black", BrandColor::EmergencyBlack}};
// These names have no colour of their own here.
static const NamedList<std::string> replacedNames = {
    {"aqua", "yellow"}, {"orange", "yellow"}, {"green", "purple"}, {"turquoise", "blue"}, {"red", "pink"}};

// Returns the name in braces or its replacement, or an empty text if there's no name.
static std::string ColorNameOf(const std::string& entry) {
  const bool hasColor = entry.contains('{');
  const std::string name = hasColor ? Pattern(R"(^.*\{|\}.*$)").Replace(entry, "") : "";
  const std::string* replacement = replacedNames.Find(name);
  return replacement ? *replacement : name;
}

// Returns a random colour that none of the entries names.
static Color ChooseUnusedColor(const std::vector<std::string>& entries) {
  std::vector<std::string> unusedNames = {"yellow", "purple", "blue", "pink"};
  for (const std::string& entry : entries) std::erase(unusedNames, ColorNameOf(entry));
  if (unusedNames.empty()) return colors.At("black");
  const int index = Random::Whole(0, int(unusedNames.size()));
  return colors.At(unusedNames[index]);
}

static QuestionTheme PaleTintTheme(const Question&) {
  return {.textColor = BrandColor::Black,
          .background = BrandColor::SetSaturation(BrandColor::GetBackgroundColor(), 0.1f)};
}

}  // namespace coordinates

QUESTION_STYLE(QSGrid, {"grid", coordinates::PaleTintTheme})

void QSGrid::LoadQuestion(const Question& question) {
  const std::vector<std::string> rules = SplitList(question.d, "|");  // "3" and "points,lines"
  if (rules.size() < 2) throw std::invalid_argument("it does not say what may be drawn");
  allowedMistakes = ParseInt(rules[0]);
  const std::string& drawableItems = rules[1];
  canDrawPoints = drawableItems.contains("points");
  canDrawLines = drawableItems.contains("lines");

  lattice = coordinates::Lattice::Named(question.c);
  CreateGrid();
  color = coordinates::ChooseUnusedColor(SplitList(question.b, "|"));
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
  for (const std::string& entry : SplitList(question.a, "|")) {
    const std::optional<coordinates::Item> item = lattice.Read(entry);
    const bool isNew = item && !std::ranges::count(givenLines, *item) && !std::ranges::count(correctLines, *item);
    if (isNew && CanBeDrawn(*item)) correctLines.push_back(*item);
    else Log::Warning("Question {}: {} cannot be drawn", question.id, entry);
  }
  if (correctLines.empty()) throw std::invalid_argument("there is nothing to draw");
}

// --- The sheet

Vec2 QSGrid::PointPosition(coordinates::Point point) const {
  return gridCellTemplate->Size() * Vec2(point.column, point.row);
}

coordinates::Point QSGrid::PointAt(Vec2 finger) const {
  const Vec2 cellOffset = sheet->CanvasToLocal(finger) / gridCellTemplate->Width();
  return {int(std::lround(cellOffset.x)), int(std::lround(cellOffset.y))};
}

coordinates::Point QSGrid::ClosestGridPoint(Vec2 finger) const {
  const coordinates::Point point = PointAt(finger);
  return {std::clamp(point.column, lattice.lowest.column, lattice.highest.column),
          std::clamp(point.row, lattice.lowest.row, lattice.highest.row)};
}

void QSGrid::CreateGrid() {
  using Axes = coordinates::Lattice::Axes;
  constexpr coordinates::Point sheetCorner = {0, 0}, sheetCentre = {6, 4};
  const bool hasSimpleAxes = lattice.axes == Axes::Simple;
  const bool hasFourQuadrants = lattice.axes == Axes::FourQuadrants;

  // Simple axes are at the edges of the sheet, where the child can't draw.
  const coordinates::Point first = hasSimpleAxes ? sheetCorner : lattice.lowest;
  for (int row = first.row; row < lattice.highest.row; ++row) {
    for (int column = first.column; column < lattice.highest.column; ++column) {
      const Ref<SceneObject> cell = Duplicate(*gridCellTemplate, cells.Get());
      cell->SetLocalPosition(PointPosition({column, row}));
    }
  }

  simpleAxis->SetActive(hasSimpleAxes);
  quadAxis->SetActive(hasFourQuadrants);
  if (hasSimpleAxes) NumberAxes(sheetCorner);
  if (hasFourQuadrants) NumberAxes(sheetCentre);
}

// The origin's label is to the lower left of its point, or one of the axes would cross it.
void QSGrid::NumberAxes(coordinates::Point origin) {
  constexpr Vec2 below(0.5f, 1), onTheLeft(1, 0.5f), lowerLeft(1, 1);  // the labels' pivots
  for (int column = 0; column <= lattice.highest.column; ++column) {
    const bool isOrigin = column == origin.column;
    AddAxisLabel(column - origin.column, {column, origin.row}, isOrigin ? lowerLeft : below);
  }
  for (int row = 0; row <= lattice.highest.row; ++row) {
    const bool isOrigin = row == origin.row;
    if (!isOrigin) AddAxisLabel(row - origin.row, {origin.column, row}, onTheLeft);
  }
}

void QSGrid::AddAxisLabel(int number, coordinates::Point point, Vec2 pivot) {
  const std::string sign = number < 0 ? "−" : "";
  const Ref<SceneObject> label = Duplicate(*labelTemplate, labels.Get());
  label->Get<Text>()->SetText(sign + std::to_string(std::abs(number)));
  label->SetPivot(pivot);
  label->SetLocalPosition(PointPosition(point));
}

void QSGrid::DrawGivenPointsAndLines(const Question& question) {
  for (const std::string& entry : SplitList(question.b, "|")) {
    const std::optional<coordinates::Item> item = lattice.Read(entry);
    if (!item) {
      Log::Warning("Question {}: {} is not on the grid", question.id, entry);
      continue;
    }
    const Color* namedColor = coordinates::colors.Find(coordinates::ColorNameOf(entry));
    Show(*item, namedColor ? *namedColor : color);
    givenLines.push_back(*item);
  }
}

Ref<SceneObject> QSGrid::Show(const coordinates::Item& item, const Color& itemColor) {
  const Ref<SceneObject> drawing = Duplicate(item.IsPoint() ? *pointTemplate : *lineTemplate, drawings.Get());
  const Vec2 from = PointPosition(item.from);
  const Vec2 to = PointPosition(item.to);
  const Vec2 middle = (from + to) / 2;

  drawing->SetLocalPosition(middle);
  drawing->Get<Graphic>()->SetColor(itemColor);
  if (!item.IsPoint()) drawing->Get<Line>()->SetPoints({from - middle, to - middle});
  return drawing;
}

// --- Drawing

void QSGrid::OnPointerDown(const PointerEvent& event) {
  pressedPoint.reset();
  const coordinates::Point point = PointAt(event.position);
  const bool isOnLattice = point == ClosestGridPoint(event.position);
  if (!IsInteractionEnabled() || !isOnLattice) return;

  pressedPoint = point;
  if (!canDrawLines) return;
  lineFade.Stop();
  lineRenderer->SetColor(color);
  lineRenderer->SetPoints({PointPosition(point), PointPosition(point)});
}

// If a finger slides a little during a tap, the tap counts for the point where it started, even if another one is
// closer by then.
void QSGrid::OnPointerUp(const PointerEvent& event) {
  if (!IsInteractionEnabled() || !pressedPoint) return;
  const float slide = Distance(sheet->CanvasToLocal(event.position), sheet->CanvasToLocal(event.pressPosition));
  const bool isTap = slide < gridCellTemplate->Width() / 2;
  const coordinates::Point end = isTap ? *pressedPoint : ClosestGridPoint(event.position);
  const coordinates::Item item(*pressedPoint, end);

  if (CanBeDrawn(item) && !event.isCancelled) Draw(item);
  if (canDrawLines) lineFade = Tweens::FadeTo(*lineRenderer, 0, coordinates::animationTime);
}

void QSGrid::Draw(const coordinates::Item& item) {
  if (item.IsPoint()) Input::IgnoreSecondTap();  // a double tap could count as two mistakes
  const bool isAlreadyThere = std::ranges::count(givenLines, item) || std::ranges::count(userLines, item);
  if (isAlreadyThere) return;

  const bool isExpected = std::ranges::count(correctLines, item) > 0;
  const bool looksRight = isExpected || InAssessment();
  const Ref<SceneObject> drawing = Show(item, looksRight ? color : BrandColor::Red);
  if (item.IsPoint()) drawing->Get<UIRoundedRect>()->SetRingThicknessFraction(0.4f);
  if (!isExpected) return MarkIncorrect(drawing, item.IsPoint());

  userLines.push_back(item);
  if (item.IsPoint()) hollowPoints.push_back(drawing);
  if (userLines.size() == correctLines.size()) MarkCorrect();
}

// Shows a cross on the drawing, which then pulses and disappears, so that the child can draw there again. The placement
// test does the same.
void QSGrid::MarkIncorrect(const Ref<SceneObject>& drawing, bool isPoint) {
  const bool isOneTooMany = allowedMistakes <= 1;
  if (isOneTooMany) MarkAnswer(false);
  else --allowedMistakes;

  const Ref<SceneObject> cross = drawing->Find("cross");
  cross->SetActive(true);
  Tween pulse = isPoint ? Tweens::ScaleTo(*drawing, 2, coordinates::animationTime)
                        : Tweens::FadeTo(*cross->Get<Graphic>(), 0, coordinates::animationTime);
  auto fadeOut = [this, drawing] {
    Tweens::FadeTo(*drawing->GetOrAdd<Group>(), 0, coordinates::animationTime).Then(this, [drawing] {
      Destroy(drawing);
    });
  };
  pulse.Loop(3, /*pingPong=*/true).Then(this, fadeOut);
}

void QSGrid::MarkCorrect() {
  SetInteractionEnabled(false);
  for (const Ref<SceneObject>& point : hollowPoints) point->Get<UIRoundedRect>()->SetRingThicknessFraction(0);
  After(1.5, this, [this] { MarkAnswer(true); });
}
