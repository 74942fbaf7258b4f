// The base class of plain text and formulas: the words, their font, and how they fill the rectangle.
#pragma once

#include "engine/drawing/graphics/Graphic.h"
#include "engine/text/TextDrawing.h"
#include "engine/text/TextLayout.h"
#include "engine/ui/HasPreferredSize.h"

// In layout files: font="title 56", or font="title" at the standard size.
struct FontChoice {
  std::string role = "body";
  float size = 40;
};
void ParseFieldValue(std::string_view text, FontChoice& value);
void ParseFieldValue(std::string_view text, TextAlign& value);  // "top left", "centre"

class TextGraphic : public Graphic, public HasPreferredSize {
 public:
  TextGraphic() { catchesTouches = false; }

  const std::string& GetText() const { return text; }
  void SetText(const std::string& value) { Reset(text, value); }

  const std::string& FontRole() const { return font.role; }
  void SetFont(const std::string& role) { Reset(font.role, role); }
  float FontSize() const { return font.size; }
  void SetFontSize(float size) { Reset(font.size, size); }
  // Shrinks the text to fit, but not below this size. At 0, doesn't shrink it.
  void SetShrinkTo(float minSize) { Reset(shrinkTo, minSize); }
  float ShrinkTo() const { return shrinkTo; }
  void SetBold(bool on) { Reset(bold, on); }
  void SetItalic(bool on) { Reset(italic, on); }
  void SetLettering(const Lettering& value) { Reset(letters, value); }
  void SetWrap(bool on) { Reset(wrap, on); }
  TextAlign Align() const { return align; }
  void SetAlign(TextAlign value) { Reset(align, value); }
  void SetJustification(TextJustification value) { Reset(spread, value); }
  void SetCentring(TextCentring horizontal, TextCentring vertical) {
    Reset(across, horizontal);
    Reset(down, vertical);
  }
  void SetLineHeight(float factor) { Reset(lineHeight, factor); }

  // All measurements are up to date, even right after a change.
  virtual float EffectiveFontSize() = 0;
  // Returns the rectangle around the lines of text, in local units.
  virtual Rect TextBounds() = 0;

  void Paint(Painter& painter) override;
  void PaintOutline(Painter& painter, const Color& ringColor, float width) override;
  Rect DrawnBounds() override;

  FIELDS(text, font, shrinkTo, bold, italic, letters, wrap, align, spread, across, down, lineHeight)

 protected:
  virtual PlacedText Placed() = 0;
  virtual TextStyle Style() const;

  // Setters use this to change values that affect the positions of letters.
  template <class T>
  void Reset(T& member, const T& value) {
    if (!Change(member, value)) return;
    changes++;
    object->RequestLayout();
  }
  // Returns the layout, after updating it if the text or the rectangle has changed.
  template <class Layout>
  const Layout& Fresh(Layout& layout) {
    const bool isFresh = laidOut == changes && LocalRect() == laidOutFor;
    if (isFresh) return layout;
    laidOut = changes;
    laidOutFor = LocalRect();
    layout = Layout(text, Style(), laidOutFor);
    return layout;
  }

 private:
  void UpdateUsualScale(Painter& painter);

  std::string text;
  FontChoice font;
  float shrinkTo = 0;
  bool bold = false, italic = false, wrap = false;
  Lettering letters;
  TextAlign align = TextAlign::Left;
  TextJustification spread = TextJustification::None;
  TextCentring across = TextCentring::Lines, down = TextCentring::Lines;
  float lineHeight = 1.2f;

  int changes = 1, laidOut = 0;
  Rect laidOutFor;
  TextDrawing drawing;
};
