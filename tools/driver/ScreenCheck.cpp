#include "driver/ScreenCheck.h"

#include <fmt/format.h>

#include "driver/ShownElements.h"
#include "engine/drawing/graphics/Image.h"
#include "engine/input/Keys.h"
#include "engine/text/LineBreaks.h"
#include "engine/text/Text.h"
#include "engine/text/TextMarks.h"
#include "engine/values/Chars.h"

namespace ScreenCheck {
namespace {

constexpr float slack = 4;  // in canvas units; nobody notices less

bool HasArea(const Rect& box) { return box.width > slack && box.height > slack; }
float AreaOf(const Rect& box) { return box.width * box.height; }
Rect WindowRect() { return {0, 0, Stage::Size().x, Stage::Size().y}; }

// Returns true if an object is so large that it only catches taps next to a dialog, a map or a drawing sheet. Those
// aren't checked as controls.
bool IsBackdrop(const Rect& box) { return AreaOf(box) > AreaOf(WindowRect()) / 2; }

// Returns how far the box sticks out of the frame, on its worst side.
float Overhang(const Rect& frame, const Rect& box) {
  return std::max({frame.Left() - box.Left(), box.Right() - frame.Right(), frame.Bottom() - box.Bottom(),
                   box.Top() - frame.Top(), 0.f});
}
bool Holds(const Rect& frame, const Rect& box) { return Overhang(frame, box) <= slack; }

Rect Around(const Rect& a, const Rect& b) {
  return Rect::FromEdges(std::min(a.Left(), b.Left()), std::min(a.Bottom(), b.Bottom()), std::max(a.Right(), b.Right()),
                         std::max(a.Top(), b.Top()));
}

// Cuts off the empty space above and below the letters.
Rect TrimmedToLetters(const Rect& lines, float fontSize) {
  const float emptySpace = std::min(fontSize * 0.3f, lines.height / 4);
  return {lines.x, lines.y + emptySpace, lines.width, lines.height - 2 * emptySpace};
}

// Returns one box per line, on the canvas, because a short last line leaves space for a button next to it.
std::vector<Rect> LinesOf(TextGraphic& label) {
  auto* text = dynamic_cast<Text*>(&label);
  if (!text) return {ToCanvasRect(*label.object, TrimmedToLetters(label.TextBounds(), label.EffectiveFontSize()))};
  std::vector<Rect> lines;
  for (const TextLine& line : text->Layout().Lines()) {
    const Rect box = Rect::FromEdges(line.left, line.bottom, line.right, line.top);
    lines.push_back(ToCanvasRect(*label.object, TrimmedToLetters(box, label.EffectiveFontSize())));
  }
  return lines;
}

bool IsTruncated(TextGraphic& label) {
  auto* text = dynamic_cast<Text*>(&label);
  if (!text) return false;
  const TextLayout& layout = text->Layout();
  const auto fittingCount = layout.FittingCharacterCount();
  const bool fits = fittingCount >= std::ssize(layout.Characters());
  if (fits) return false;
  const bool showsTheRest =
      std::ranges::any_of(layout.Glyphs(), [&](const TextGlyph& glyph) { return glyph.character >= fittingCount; });
  return !showsTheRest;
}

// Returns true if a word is split because it's wider than its box: "Herramient|as".
bool BreaksInsideWord(TextGraphic& label) {
  auto* text = dynamic_cast<Text*>(&label);
  if (!text || text->Layout().Lines().size() < 2) return false;
  const std::vector<LineBreak> breaks = FindLineBreaks(ParseMarks(label.GetText(), true).characters);
  if (breaks.size() != text->Layout().Characters().size()) return false;  // this text shows its marks as letters
  return std::ranges::any_of(text->Layout().Lines(), [&](const TextLine& line) {
    const bool isEmpty = line.end <= line.first;
    const bool isLast = line.end >= std::ssize(breaks);
    return !isEmpty && !isLast && breaks[size_t(line.end) - 1] == LineBreak::No;
  });
}

// The other checks ignore the space above and below the letters. But text of several lines that has shrunk as far as it
// may needs that space, because the panel behind it was made for its box.
bool OverflowsAtMinimumSize(TextGraphic& label) {
  const bool hasMinimumSize = label.ShrinkTo() > 0 && label.EffectiveFontSize() <= label.ShrinkTo();
  return hasMinimumSize && LinesOf(label).size() > 1 && label.TextBounds().height > label.object->Height() + slack;
}

class Checker {
 public:
  std::vector<Finding> Check() {
    for (const ShownControl& control : shown.controls) AddTouchArea(control);
    for (size_t i = 0; i < areas.size(); ++i) {
      CheckControl(areas[i]);
      for (size_t lower = 0; lower < i; ++lower) CheckPair(areas[lower], areas[i]);
    }
    for (size_t i = 0; i < shown.graphics.size(); ++i) {
      const ShownGraphic& shownGraphic = shown.graphics[i];
      if (!shownGraphic.isSeen) continue;
      Graphic* const graphic = shownGraphic.graphic.Get();
      if (auto* label = dynamic_cast<TextGraphic*>(graphic)) CheckText(*label, i);
      if (auto* image = dynamic_cast<Image*>(graphic)) CheckPicture(*image, shownGraphic.around);
    }
    return findings;
  }

 private:
  struct TouchArea {
    const ShownControl& control;
    Rect box;
    float height;        // including what a scroll view doesn't show yet
    size_t first, last;  // indices of its graphics
  };
  const ShownElements shown = ListShownElements();
  std::vector<TouchArea> areas;
  std::vector<Finding> findings;

  void Report(ScreenFault fault, const SceneObject& object, const InheritedState& around, std::string detail) {
    const bool willChange = around.moves && fault != ScreenFault::Missing;
    if (!willChange && !around.IsIntended(fault)) findings.push_back({fault, object.Path(), std::move(detail)});
  }

  // --- Overlaps

  // Returns true if a page or a panel covers the box. Buttons don't count, because a button that hides something is a
  // fault.
  bool IsPaintedOver(const Rect& box, size_t graphic) const {
    const Rect visibleBox = IntersectionOf(box, WindowRect());
    for (size_t i = graphic + 1; i < shown.graphics.size(); ++i) {
      const ShownGraphic& cover = shown.graphics[i];
      const bool isInButton = cover.around.control >= 0 && !IsBackdrop(cover.box);
      if (cover.isOpaque && !isInButton && Holds(cover.box, visibleBox)) return true;
    }
    return false;
  }

  // Two objects aren't neighbours if the upper one is on a panel of its own, as in a dialog.
  bool HasPanelBetween(size_t lower, const TouchArea& upper, const Rect& overlap) const {
    for (size_t i = lower + 1; i < upper.first; ++i) {
      const ShownGraphic& panel = shown.graphics[i];
      const bool isPanel = panel.catchesTouches || panel.isOpaque;
      if (isPanel && Holds(panel.box, overlap) && Holds(panel.box, upper.box)) return true;
    }
    return false;
  }

  // Scrolling objects may pass under buttons that don't scroll.
  static bool MayLieUnder(const InheritedState& lower, const TouchArea& upper) {
    return lower.moves || lower.IsIntended(ScreenFault::Overlap) || (lower.scrolls && !upper.control.around.scrolls);
  }

  // --- Controls

  void AddTouchArea(const ShownControl& control) {
    std::optional<Rect> box;       // without the parts that masks hide
    std::optional<Rect> wholeBox;  // including those parts
    for (size_t i : control.graphics) {
      const ShownGraphic& part = shown.graphics[i];
      if (!part.catchesTouches) continue;
      const Rect wholePart = ToCanvasRect(*part.graphic->object, part.graphic->object->LocalRect());
      wholeBox = Around(wholeBox.value_or(wholePart), wholePart);
      if (HasArea(part.box)) box = Around(box.value_or(part.box), part.box);
    }
    if (!box || IsBackdrop(*box)) return;
    const Rect visibleBox = IntersectionOf(*box, WindowRect());
    if (!HasArea(visibleBox) || IsPaintedOver(*box, control.graphics.back())) return;

    const float height = control.around.scrolls ? wholeBox->height : visibleBox.height;
    areas.push_back({control, *box, height, control.graphics.front(), control.graphics.back()});
  }

  void CheckInWindow(const SceneObject& object, const InheritedState& around, const Rect& box) {
    if (!around.scrolls && !Holds(WindowRect(), box))
      Report(ScreenFault::Outside, object, around,
             fmt::format("goes {:.0f} outside the window", Overhang(WindowRect(), box)));
  }

  void CheckControl(const TouchArea& area) {
    const ShownControl& control = area.control;
    CheckInWindow(*control.object, control.around, area.box);
    if (area.height < minControlHeight - 0.5f)
      Report(ScreenFault::Small, *control.object, control.around, fmt::format("is {:.0f} high", area.height));
  }

  void CheckPair(const TouchArea& lower, const TouchArea& upper) {
    const Rect overlap = IntersectionOf(lower.box, upper.box);
    const SceneObject& lowerObject = *lower.control.object;
    const SceneObject& upperObject = *upper.control.object;
    if (!HasArea(overlap) || upperObject.IsInSubtreeOf(lowerObject)) return;
    if (HasPanelBetween(lower.last, upper, overlap)) return;

    const bool isInside = Holds(lower.box, upper.box);
    const bool isMuchSmaller = AreaOf(lower.box) > 4 * AreaOf(upper.box);
    const bool isDraggedIntoPlace = upper.control.isDragged && !lower.control.isDragged;
    if (isInside && (isMuchSmaller || isDraggedIntoPlace)) return;
    if (MayLieUnder(lower.control.around, upper)) return;
    Report(ScreenFault::Overlap, upperObject, upper.control.around, "overlaps " + lowerObject.Path());
  }

  // --- Texts and pictures

  void CheckText(TextGraphic& label, size_t index) {
    if (Chars::IsBlank(label.GetText())) return;
    const SceneObject& object = *label.object;
    const InheritedState& around = shown.graphics[index].around;
    if (label.GetText().contains("[MISSING: ")) Report(ScreenFault::Missing, object, around, label.GetText());

    const Rect letters = ToCanvasRect(object, TrimmedToLetters(label.TextBounds(), label.EffectiveFontSize()));
    const Rect visibleLetters = around.mask ? IntersectionOf(letters, *around.mask) : letters;
    if (!HasArea(IntersectionOf(visibleLetters, WindowRect())) || IsPaintedOver(visibleLetters, index)) return;
    CheckInWindow(object, around, visibleLetters);
    CheckNotCut(label, around, letters);
    for (const TouchArea& area : areas) CheckUncovered(label, index, area);
  }

  // If a label's box has no width or no height, it only sets the label's position, and can't cut it off on that axis.
  void CheckNotCut(TextGraphic& label, const InheritedState& around, const Rect& letters) {
    const SceneObject& object = *label.object;
    Rect box = ToCanvasRect(object, object.LocalRect());
    if (box.width <= 0) box = {letters.x, box.y, letters.width, box.height};
    if (box.height <= 0) box = {box.x, letters.y, box.width, letters.height};
    const std::string quoted = '"' + Chars::ReplaceAll(Chars::Part(label.GetText(), 0, 40), "\n", " ") + '"';
    const auto report = [&](const std::string& problem) {
      Report(ScreenFault::Cut, object, around, quoted + " " + problem);
    };
    const bool isInTextField = around.scrolls && object.GetInParents<HandlesTyping>();
    if (around.mask && !around.scrolls && !Holds(*around.mask, letters)) report("is cut by a mask");
    else if (BreaksInsideWord(label)) report("is broken inside a word");
    else if (IsTruncated(label)) report("is cut off");
    else if (!around.scrolls && OverflowsAtMinimumSize(label)) report("has more lines than its box");
    else if (!isInTextField && !Holds(box, letters)) report(fmt::format("is {:.0f} too large", Overhang(box, letters)));
  }

  void CheckUncovered(TextGraphic& label, size_t index, const TouchArea& area) {
    const InheritedState& around = shown.graphics[index].around;
    if (area.first < index || MayLieUnder(around, area)) return;
    for (size_t part : area.control.graphics) {
      const ShownGraphic& cover = shown.graphics[part];
      const bool isText = dynamic_cast<TextGraphic*>(cover.graphic.Get());
      if (!cover.isSeen || isText) continue;
      for (const Rect& line : LinesOf(label)) {
        const Rect visibleLine = around.mask ? IntersectionOf(line, *around.mask) : line;
        const Rect overlap = IntersectionOf(visibleLine, cover.box);
        if (!HasArea(overlap) || HasPanelBetween(index, area, overlap)) continue;
        return Report(ScreenFault::Overlap, *area.control.object, area.control.around,
                      "overlaps the text " + label.object->Path());
      }
    }
  }

  // If a picture wasn't found, its name is still set.
  void CheckPicture(const Image& image, const InheritedState& around) {
    const Picture& picture = image.GetPicture();
    const bool isMissing = !picture && !picture.name.empty();
    if (isMissing) Report(ScreenFault::Missing, *image.object, around, "there is no picture " + picture.name);
  }
};

}  // namespace

std::string Finding::Line() const {
  return fmt::format("{} {}: {}", enumNames<ScreenFault>[size_t(fault)], path, detail);
}

std::vector<Finding> Run() { return Checker().Check(); }

}  // namespace ScreenCheck
