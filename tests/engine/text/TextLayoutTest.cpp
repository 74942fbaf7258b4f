#include <gtest/gtest.h>

#include <algorithm>

#include "engine/text/LineBreaks.h"
#include "engine/text/TextLayout.h"
#include "engine/text/TextMarks.h"
#include "engine/values/Chars.h"

namespace {

constexpr Rect noteArea = {-300, -200, 600, 400};

TextLayout LayOutNote(std::string_view text, TextStyle style = {.wrap = true}) { return {text, style, noteArea}; }

const std::string standardFixedSpace = "\u00A0";
const std::string fixedSpace = "\u012B";  // the app's own, in place of the letter ī
const std::string fixedHyphen = "\u2011";
const std::string spaceWithoutWidth = "\u200B";

// Returns the text with "|" at each line break, and "*" for each character that isn't ASCII.
std::string LinesOf(std::string_view text, const TextStyle& style, const Rect& area) {
  std::u32string characters = Chars::ToCodePoints(text);
  std::string result;
  for (const TextLine& line : TextLayout(text, style, area).Lines()) {
    if (!result.empty()) result += '|';
    for (int i = line.first; i < line.end; i++) result += characters[i] < 128 ? char(characters[i]) : '*';
  }
  return result;
}

}  // namespace

TEST(TextMarks, OnlyValidTagsAreRemoved) {
  struct Case {
    const char* text;
    std::u32string_view shown;
  };
  for (const Case& example : std::initializer_list<Case>{
           {"a <b>bold <i>word</b></i>", U"a bold word"},
           {"<color=#FF0000>r</color><color=#00000000>x</color>", U"rx"},
           {"<size=-2> </size>", U" "},
           {"3 < 5 and 7 > 2", U"3 < 5 and 7 > 2"},
           {"<foo> <color=red> <color=#12> <size=> <b", U"<foo> <color=red> <color=#12> <size=> <b"},
           {"<u color=red>", U"<u color=red>"},
           {"</b>x</color>", U"x"},
           {"é\xFF€", U"é\uFFFD€"},
       }) {
    EXPECT_TRUE(ParseMarks(example.text, /*parseMarks=*/true).characters == example.shown) << example.text;
  }
}

TEST(TextMarks, TagsStayIfMarksAreSwitchedOff) {
  EXPECT_EQ(ParseMarks("<b>x", /*parseMarks=*/false).characters, U"<b>x");
}

TEST(TextLayout, TapOnEachLetterPutsTheCaretNextToIt) {
  TextLayout layout = LayOutNote(
      "Two  spaces, a <color=#FF0000>red</color> caf\u00E9 and cafe\u0301, <b>fine</b> fi\u2011fi "
      "\U0001F468\u200D\U0001F467 and\na second paragraph that is long enough to wrap.");
  ASSERT_GT(layout.Lines().size(), 3u);
  const std::vector<TextCharacter>& characters = layout.Characters();
  int carets = 0;
  for (int i = 0; i < int(characters.size()); i++) {
    const Rect& box = characters[i].box;
    const bool isLetter = !characters[i].joined && box.width > 0;
    if (!isLetter) continue;
    carets++;

    const Vec2 leftPart = {box.x + box.width * 0.2f, box.Centre().y};
    EXPECT_EQ(layout.NearestCaretIndex(leftPart), i);
    EXPECT_EQ(layout.CaretAt(i).x, box.x);

    int next = i + 1;
    while (!layout.CanPlaceCaret(next)) next++;
    const bool endsLine = next < int(characters.size()) && characters[next].line != characters[i].line;
    const Vec2 rightPart = {box.x + box.width * 0.8f, box.Centre().y};
    if (!endsLine) EXPECT_EQ(layout.NearestCaretIndex(rightPart), next) << i;
  }
  EXPECT_EQ(carets, int(characters.size()) - 1 /* line feed */ - 1 /* accent */ - 2 /* rest of the family */);
}

TEST(TextLayout, NamesInEveryScriptAreReadable) {
  auto glyphsOf = [](std::string_view name) { return LayOutNote(name, {.font = "title"}).Glyphs(); };
  for (const char* name : {"Zoë", "Nguyễn", "Марія", "Євген", "Γιώργος", "小明", "محمد", "נועה"}) {
    for (const TextGlyph& glyph : glyphsOf(name)) EXPECT_NE(glyph.glyph, 0u) << name;
  }
  EXPECT_EQ(glyphsOf("Σοφία").size(), 5u) << "a font without the letter ί draws its accent over the letter after it";

  // In Arabic, the last letter is on the left. It looks the same whatever the first letter is.
  auto leftmostGlyph = [&](std::string_view name) {
    return std::ranges::min(glyphsOf(name), {}, [](const TextGlyph& glyph) { return glyph.position.x; }).glyph;
  };
  EXPECT_EQ(leftmostGlyph("محمد"), leftmostGlyph("حمد"));
}

TEST(TextLayout, LinesOnlyBreakWhereAllowed) {
  const struct {
    const char* what;
    std::string text, lines;  // with "|" at line breaks, and "*" for the fixed space or hyphen
  } cases[] = {
      {"at spaces", "small words here", "small |words |here"},
      {"not at a fixed space", "oh a" + standardFixedSpace + "word", "oh |a*word"},
      {"not at the app's own fixed space", "oh a" + fixedSpace + "word", "oh |a*word"},
      {"not at a fixed hyphen", "oh wi" + fixedHyphen + "fi", "oh |wi*fi"},
      {"in a word that is longer than the line", "incredible", "incredi|ble"},
      {"at line feeds", "one\n\ntwo\n", "one\n|\n|two\n|"},
      {"no text", "", ""},
  };
  for (const auto& [what, text, lines] : cases) {
    EXPECT_EQ(LinesOf(text, {.size = 40, .wrap = true}, {0, 0, 130, 500}), lines) << what;
  }
  EXPECT_EQ(LinesOf("small words\nhere", {.size = 40, .wrap = false}, {0, 0, 10, 10}), "small words\n|here");
}

TEST(TextLayout, SpacesBeyondTheAreaDontMakeALineWider) {
  const std::string wordAndSpaces = "small" + std::string(20, ' ');
  const Rect area = {0, 0, 130, 500};
  for (const std::string& text : {wordAndSpaces, wordAndSpaces + "\nhere"}) {
    const TextLayout layout(text, {.size = 40, .wrap = true}, area);
    EXPECT_EQ(layout.Bounds().width, area.width) << text;
  }
}

TEST(TextLayout, CaretCanFollowSpacesBeyondTheArea) {
  const std::string text = "small" + std::string(20, ' ');
  const TextLayout layout(text, {.size = 40, .wrap = true}, {0, 0, 130, 500});
  const Vec2 endOfText = {layout.Characters().back().box.Right(), 0};
  EXPECT_EQ(layout.NearestCaretIndex(endOfText), int(text.size()));
}

TEST(TextLayout, LineCanBreakAtASpaceOfNegativeSize) {
  const std::string hiddenFixedSpace = "<color=#00000000>" + fixedSpace + "</color>";
  const TextLayout layout("oh" + hiddenFixedSpace + "<size=-2> </size>a", {.size = 40, .wrap = true}, {0, 0, 75, 500});
  ASSERT_EQ(layout.Lines().size(), 2u);
  const int indexOfA = 4;  // after two letters and two spaces
  EXPECT_EQ(layout.Lines()[1].first, indexOfA);
}

TEST(TextLayout, SpecialSpacesHaveTheRightSize) {
  auto width = [](const std::string& text) { return LayOutNote(text).PreferredSize().x; };
  EXPECT_FLOAT_EQ(width("a" + fixedSpace + "b"), width("a b"));
  EXPECT_FLOAT_EQ(width("a<size=-2> </size>b" + spaceWithoutWidth), width("a") + width("b"))
      << "a space of negative size has no width either";
  EXPECT_EQ(LayOutNote(spaceWithoutWidth).PreferredSize().y, LayOutNote("x").PreferredSize().y);
}

TEST(TextLayout, TransparentTextTakesUpAsMuchRoomAsVisibleText) {
  auto width = [](const std::string& text) { return LayOutNote(text).PreferredSize().x; };
  EXPECT_FLOAT_EQ(width("a<color=#00000000>cat</color>b"), width("a<color=#112233>cat</color>b"));
  EXPECT_GT(width("a<color=#00000000>cat</color>b"), width("ab"));
}

TEST(TextLayout, EmptyTextHasNoSizeButACaret) {
  EXPECT_EQ(LayOutNote("").PreferredSize(), Vec2());
  EXPECT_EQ(LayOutNote("").CaretAt(0).x, noteArea.x);
}

TEST(TextLayout, ChoosesTheLargestFontSizeThatFits) {
  TextStyle style = {.size = 72, .shrinkTo = 20, .wrap = true};
  Rect area = {0, 0, 500, 160};
  EXPECT_EQ(TextLayout("Short", style, area).Size(), 72);
  EXPECT_EQ(TextLayout(std::string(900, 'x'), style, area).Size(), 20);

  std::string text = "A question of some length that has to shrink";
  TextLayout chosen(text, style, area);
  EXPECT_GT(chosen.Size(), 20);
  EXPECT_LT(chosen.Size(), 72);
  EXPECT_EQ(chosen.FittingCharacterCount(), int(text.size()));
  EXPECT_LE(chosen.Bounds().height, area.height);
  TextLayout oneSizeLarger(text, {.size = chosen.Size() + 1, .wrap = true}, area);
  EXPECT_GT(oneSizeLarger.Bounds().height, area.height);

  // A long word is shrunk before it's split.
  EXPECT_EQ(TextLayout("multiplication", style, {0, 0, 300, 400}).Lines().size(), 1u);
}

TEST(TextLayout, ReportsHowManyCharactersFit) {
  TextStyle style = {.size = 40, .cutOff = true, .align = TextAlign::Right};
  TextLayout oneLine("A long title that does not fit", style, {0, 0, 200, 50});
  const int fittingCount = oneLine.FittingCharacterCount();
  EXPECT_GT(fittingCount, 5);
  EXPECT_LE(oneLine.Characters()[fittingCount - 1].box.Right(), 200.1f);
  EXPECT_GT(oneLine.Characters()[fittingCount].box.Right(), 200);
  for (const TextGlyph& glyph : oneLine.Glyphs()) EXPECT_LT(glyph.character, fittingCount);

  // The line ends with dots, which also fit.
  const TextLayout dots("…", style, {0, 0, 200, 50});
  EXPECT_EQ(oneLine.Glyphs().back().glyph, dots.Glyphs().back().glyph);
  EXPECT_LE(oneLine.Glyphs().back().position.x + dots.Bounds().width, 200.1f);

  style.wrap = true;
  TextLayout paragraph("small words here", style, {0, 0, 130, 100});
  EXPECT_EQ(paragraph.FittingCharacterCount(), 12);
}

TEST(TextLayout, TextFitsIntoItsPreferredSize) {
  TextStyle style = {.font = "title", .size = 37, .wrap = true};
  std::string text = "Collect your stars";
  Vec2 size = TextLayout(text, style, {0, 0, 10, 10}).PreferredSize();
  TextLayout layout(text, style, {0, 0, size.x, 100});
  EXPECT_EQ(layout.Lines().size(), 1u);
  EXPECT_FLOAT_EQ(layout.PreferredSize().y, layout.Bounds().height);
}

TEST(TextMarks, UnderlineCanHaveItsOwnColour) {
  const TextLayout layout("<u color=#DC3737>a<u>b</u></u>c", {}, Rect(0, 0, 1000, 100));
  ASSERT_EQ(layout.Strokes().size(), 2u);
  const TextStroke& lineBelowA = layout.Strokes()[0];
  const TextStroke& lineBelowB = layout.Strokes()[1];
  EXPECT_EQ(lineBelowA.color, Color::Hex(0xDC3737));
  EXPECT_FALSE(lineBelowB.color) << "the inner mark has no colour, so its line has that of the text";
  EXPECT_FALSE(layout.Glyphs()[0].color) << "the letter itself isn't coloured";
}

TEST(TextLayout, LetteringCanChangeTheCase) {
  using enum Lettering::Case;
  auto width = [&](const std::string& text, Lettering::Case letterCase) {
    return TextLayout(text, {.letters = {.letterCase = letterCase}}, {0, 0, 1000, 100}).PreferredSize().x;
  };
  EXPECT_FLOAT_EQ(width("a <b>pé</b> ß", Upper), width("A <b>PÉ</b> ß", AsWritten)) << "tags aren't letters";
  EXPECT_FLOAT_EQ(width("A <b>PÉ</b>", Lower), width("a <b>pé</b>", AsWritten));
  EXPECT_FLOAT_EQ(width("a" + fixedSpace + "b", Upper), width("A B", AsWritten)) << "ī stands for a space, not Ī";

  const float smallCapital = 0.8f;  // as a fraction of a capital
  EXPECT_FLOAT_EQ(width("1 b", SmallCapitals), width("1 ", AsWritten) + smallCapital * width("B", AsWritten));
  EXPECT_FLOAT_EQ(width("e\u0301", SmallCapitals), smallCapital * width("E\u0301", AsWritten))
      << "a letter with a separate accent";
}

TEST(TextLayout, LetteringKeepsTheLetterBoxesAndTheLineHeight) {
  using enum Lettering::Level;
  auto layOut = [](std::string_view text, const Lettering& letters) {
    return TextLayout(text, {.letters = letters}, {0, 0, 1000, 100});
  };
  const TextLayout plain = layOut("two words", {});
  for (Lettering::Level level : {Line, Raised, Lowered}) {
    const TextLayout layout =
        layOut("two words", {.underlined = true, .struck = true, .highlighted = true, .level = level});
    EXPECT_EQ(layout.Characters().size(), 9u);
    EXPECT_EQ(layout.PreferredSize().y, plain.PreferredSize().y);
    ASSERT_EQ(layout.Strokes().size(), 3u);
    const Rect letter = layout.Characters()[0].box;
    const Rect strike = layout.Strokes()[2].box;
    EXPECT_EQ(letter.Centre().y > plain.Bounds().Centre().y + 1, level == Raised);
    EXPECT_EQ(letter.Centre().y < plain.Bounds().Centre().y - 1, level == Lowered);
    EXPECT_NEAR(strike.Centre().y, letter.Centre().y, letter.height / 8) << "the strikethrough moves with the letters";
  }
}

TEST(TextLayout, JustifiedLinesAreAsWideAsTheArea) {
  const Rect area(10, 0, 260, 400);
  // The third of the five lines ends a paragraph, and can't be spread, because its only space has a fixed width.
  for (auto [spread, expected] : {std::pair(TextJustification::None, "     "),
                                  {TextJustification::Justified, "|| | "},
                                  {TextJustification::Flush, "|| ||"}}) {
    const TextLayout layout("Some words that fill two\u012Blines.\nThen a few more of them.",
                            {.wrap = true, .spread = spread}, area);
    std::string fullLines;  // a "|" for each line that reaches the right edge, and a space for each of the others
    for (const TextLine& line : layout.Lines()) fullLines += line.right == area.Right() ? '|' : ' ';
    EXPECT_EQ(fullLines, expected);
  }
}

TEST(TextLayout, CentresByTheBaselineOrByTheDrawnLetters) {
  const Rect area(0, 0, 200, 100);
  struct PlacedLetter {
    Vec2 baseline, inkCentre;
  };
  auto placeLetter = [&](TextCentring across, TextCentring down) {
    const TextLayout layout("j", {.size = 80, .align = TextAlign::Centre, .across = across, .down = down}, area);
    const TextGlyph& glyph = layout.Glyphs()[0];
    const Rect ink = glyph.font->GlyphBounds(glyph.glyph);
    EXPECT_NEAR(layout.Characters()[0].box.x, glyph.position.x, 0.01f) << "the letter's box moves with it";
    return PlacedLetter{glyph.position, glyph.position + ink.Centre() * glyph.size};
  };
  EXPECT_NEAR(placeLetter(TextCentring::Lines, TextCentring::Baseline).baseline.y, 50, 0.01f);
  const Vec2 inkCentre = placeLetter(TextCentring::Ink, TextCentring::Ink).inkCentre;
  EXPECT_NEAR(inkCentre.x, 100, 0.01f);
  EXPECT_NEAR(inkCentre.y, 50, 0.01f);
}

TEST(LineBreaks, AreBetweenChineseWordsAndNeverBeforePunctuation) {
  // Returns the text with "|" at each position where a line may break.
  auto parted = [](const std::u32string& text) {
    const std::vector<LineBreak> breaks = FindLineBreaks(text);
    std::u32string result;
    for (size_t i = 0; i < text.size(); ++i) {
      result += text[i];
      const bool isEnd = i + 1 == text.size();
      if (breaks[i] == LineBreak::Allowed && !isEnd) result += U'|';
    }
    return Chars::FromCodePoints(result);
  };
  EXPECT_EQ(parted(U"得到了一枚新奖章！多得几颗星星。"), "得到了|一枚|新|奖章！|多得|几颗|星星。");
  EXPECT_EQ(parted(U"在2026年3月10日得到了"), "在|2026年|3月|10日|得到了");
  EXPECT_EQ(parted(U"班级码和PIN码：7的乘法口诀"), "班级码|和|PIN码：|7的|乘法|口诀");
  EXPECT_EQ(parted(U"3 × 4 = ？"), "3 |× |4 |= ？");
  EXPECT_EQ(parted(U"¿Cuántas? ¡Dos!"), "¿Cuántas? |¡Dos!");
  EXPECT_EQ(FindLineBreaks(U"好\n了")[1], LineBreak::Forced) << "a line feed ends the line, whatever comes next";
}
