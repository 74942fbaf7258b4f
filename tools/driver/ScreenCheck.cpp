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

// Returns the part of a line's box that has letters in it, without the empty space above and below.
Rect Letters(const Rect& lines, float fontSize) {
  const float room = std::min(fontSize * 0.3f, lines.height / 4);
  return {lines.x, lines.y + room, lines.width, lines.height - 2 * room};
}

// Returns one box per line, on the canvas, because a short last line leaves space for a button next to it.
std::vector<Rect> LinesOf(TextGraphic& label) {
  auto* text = dynamic_cast<Text*>(&label);
  if (!text) return {ToCanvasRect(*label.object, Letters(label.TextBounds(), label.EffectiveFontSize()))};
  std::vector<Rect> lines;
  for (const TextLine& line : text->Layout().Lines()) {
    const Rect box = Rect::FromEdges(line.left, line.bottom, line.right, line.top);
    lines.push_back(ToCanvasRect(*label.object, Letters(box, label.EffectiveFontSize())));
  }
  return lines;
}

bool IsTruncated(TextGraphic& label) {
  auto* text = dynamic_cast<Text*>(&label);
  if (!text) return false;
  const TextLayout& layout = text->Layout();
  auto isBeyond = [&](const TextGlyph& glyph) { return glyph.character >= layout.FittingCharacterCount(); };
  return layout.FittingCharacterCount() < std::ssize(layout.Characters()) &&
         std::ranges::none_of(layout.Glyphs(), isBeyond);
}

// Returns true if a word is split because it's wider than its box: "Herramient|as".
bool BreaksInsideWord(TextGraphic& label) {
  auto* text = dynamic_cast<Text*>(&label);
  if (!text || text->Layout().Lines().size() < 2) return false;
  const std::vector<LineBreak> breaks = FindLineBreaks(ParseMarks(label.GetText(), true).characters);
  if (breaks.size() != text->Layout().Characters().size()) return false;  // this text shows its marks as letters
  return std::ranges::any_of(text->Layout().Lines(), [&](const TextLine& line) {
    return line.end > line.first && line.end < std::ssize(breaks) && breaks[size_t(line.end) - 1] == LineBreak::No;
  });
}

// The other checks ignore the space above and below the letters. But text of several lines that has shrunk as far as it
// may needs that space, because the panel behind it was made for its box.
bool OverflowsAtMinimumSize(TextGraphic& label) {
  return label.ShrinkTo() > 0 && label.EffectiveFontSize() <= label.ShrinkTo() && LinesOf(label).size() > 1 &&
         label.TextBounds().height > label.object->Height() + slack;
}

class Checker {
 public:
  std::vector<Finding> Check() {
    for (const ShownControl& control : shown.controls) AddTouchArea(control);
    for (size_t i = 0; i < areas.size(); ++i) {
      CheckControl(areas[i]);
      for (size_t before = 0; before < i; ++before) CheckPair(areas[before], areas[i]);
    }
    for (size_t i = 0; i < shown.graphics.size(); ++i) {
      if (!shown.graphics[i].isSeen) continue;
      Graphic* graphic = shown.graphics[i].graphic.Get();
      if (auto* label = dynamic_cast<TextGraphic*>(graphic)) CheckText(*label, i);
      if (auto* image = dynamic_cast<Image*>(graphic)) CheckPicture(*image, shown.graphics[i].around);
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
    const Rect seen = Common(box, WindowRect());
    for (size_t i = graphic + 1; i < shown.graphics.size(); ++i) {
      const ShownGraphic& paint = shown.graphics[i];
      if (paint.isOpaque && (paint.around.control < 0 || IsBackdrop(paint.box)) && Holds(paint.box, seen)) return true;
    }
    return false;
  }

  // Two objects aren't neighbours if the upper one is on a panel of its own, as in a dialog.
  bool HasPanelBetween(size_t lower, const TouchArea& upper, const Rect& place) const {
    for (size_t i = lower + 1; i < upper.first; ++i) {
      const ShownGraphic& panel = shown.graphics[i];
      if ((panel.catchesTouches || panel.isOpaque) && Holds(panel.box, place) && Holds(panel.box, upper.box))
        return true;
    }
    return false;
  }

  // Scrolling objects may pass under buttons that don't scroll.
  static bool MayLieUnder(const InheritedState& lower, const TouchArea& upper) {
    return lower.moves || lower.IsIntended(ScreenFault::Overlap) || (lower.scrolls && !upper.control.around.scrolls);
  }

  // --- Controls

  void AddTouchArea(const ShownControl& control) {
    std::optional<Rect> box, whole;
    for (size_t i : control.graphics) {
      const ShownGraphic& part = shown.graphics[i];
      if (!part.catchesTouches) continue;
      const Rect own = ToCanvasRect(*part.graphic->object, part.graphic->object->LocalRect());
      whole = Around(whole.value_or(own), own);
      if (HasArea(part.box)) box = Around(box.value_or(part.box), part.box);
    }
    if (!box || !HasArea(Common(*box, WindowRect())) || IsBackdrop(*box)) return;
    if (IsPaintedOver(*box, control.graphics.back())) return;
    const float height = control.around.scrolls ? whole->height : Common(*box, WindowRect()).height;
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
    const Rect common = Common(lower.box, upper.box);
    const SceneObject &below = *lower.control.object, &above = *upper.control.object;
    if (!HasArea(common) || above.IsInSubtreeOf(below) || HasPanelBetween(lower.last, upper, common)) return;
    const bool standsOnIt = Holds(lower.box, upper.box) && AreaOf(lower.box) > 4 * AreaOf(upper.box);
    const bool liesInItsPlace = upper.control.isDragged && !lower.control.isDragged && Holds(lower.box, upper.box);
    const InheritedState& other = lower.control.around;
    if (standsOnIt || liesInItsPlace || MayLieUnder(other, upper)) return;
    Report(ScreenFault::Overlap, above, upper.control.around, "overlaps " + below.Path());
  }

  // --- Texts and pictures

  void CheckText(TextGraphic& label, size_t index) {
    if (Chars::IsBlank(label.GetText())) return;
    const SceneObject& object = *label.object;
    const InheritedState& around = shown.graphics[index].around;
    if (label.GetText().contains("[MISSING: ")) Report(ScreenFault::Missing, object, around, label.GetText());

    const Rect letters = ToCanvasRect(object, Letters(label.TextBounds(), label.EffectiveFontSize()));
    const Rect seen = around.mask ? Common(letters, *around.mask) : letters;
    if (!HasArea(Common(seen, WindowRect())) || IsPaintedOver(seen, index)) return;
    CheckInWindow(object, around, seen);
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
    if (around.mask && !around.scrolls && !Holds(*around.mask, letters))
      Report(ScreenFault::Cut, object, around, quoted + " is cut by a mask");
    else if (BreaksInsideWord(label)) Report(ScreenFault::Cut, object, around, quoted + " is broken inside a word");
    else if (IsTruncated(label)) Report(ScreenFault::Cut, object, around, quoted + " is cut off");
    else if (!around.scrolls && OverflowsAtMinimumSize(label))
      Report(ScreenFault::Cut, object, around, quoted + " has more lines than its box");
    else if (!Holds(box, letters) && !(around.scrolls && object.GetInParents<HandlesTyping>()))
      Report(ScreenFault::Cut, object, around, fmt::format("{} is {:.0f} too large", quoted, Overhang(box, letters)));
  }

  void CheckUncovered(TextGraphic& label, size_t index, const TouchArea& area) {
    const InheritedState& around = shown.graphics[index].around;
    if (area.first < index || MayLieUnder(around, area)) return;
    for (size_t part : area.control.graphics) {
      const ShownGraphic& cover = shown.graphics[part];
      if (!cover.isSeen || dynamic_cast<TextGraphic*>(cover.graphic.Get())) continue;
      for (const Rect& line : LinesOf(label)) {
        const Rect common = Common(around.mask ? Common(line, *around.mask) : line, cover.box);
        if (!HasArea(common) || HasPanelBetween(index, area, common)) continue;
        return Report(ScreenFault::Overlap, *area.control.object, area.control.around,
                      "overlaps the text " + label.object->Path());
      }
    }
  }

  // If a picture wasn't found, its name is still set.
  void CheckPicture(const Image& image, const InheritedState& around) {
    const Picture& picture = image.GetPicture();
    if (!picture && !picture.name.empty())
      Report(ScreenFault::Missing, *image.object, around, "there is no picture " + picture.name);
  }
};

}  // namespace

std::string Finding::Line() const {
  return fmt::format("{} {}: {}", enumNames<ScreenFault>[size_t(fault)], path, detail);
}

std::vector<Finding> Run() { return Checker().Check(); }

}  // namespace ScreenCheck
