// Builds a scrolling lesson. Each word has a function that reads its line, and adds a block or a whole layout:
//
//   void AddClock(const WordLine& line, ScrollingPage& page) {
//     auto fields = page.Ask(line, 1, 1);                // the fields after the question
//     CDElement clock = NewElement("clock", 900, 480);
//     …
//     page.AddModel(line, clock, CheckClock);
//   }
//   LESSON_WORD(ScrollingPage, AddClock, "clock: Show half past three. | 3:30")
#pragma once

#include "Block.h"
#include "tools/content/lessons/LessonForms.h"
#include "tools/content/lessons/LessonMarks.h"

namespace lessons::scrolling {

// Throws if the app would clamp a value in the element, or couldn't mark the answer. Runs after the line's "set" lines.
using Check = void (*)(const CDElement&);

class ScrollingPage {
 public:
  explicit ScrollingPage(const Lesson& lesson) : lesson(lesson) {}
  MadeLesson Make();

  // --- For the functions that add a line

  const Lesson& lesson;
  // Returns true if the line and its neighbour are side by side, because one of them begins with "beside".
  bool IsInColumn() const { return inColumn; }
  int Width() const { return inColumn ? PageMetrics::columnWidth : PageMetrics::pageWidth; }
  // Returns true if the line begins with "show". Then it has no question, and its model shows the answer.
  bool IsShown() const { return isShown; }
  // Returns the look of this line's text, and what its speaker button says.
  TextLook Look(const WordLine& line, const std::string& text, const char* textType = "M: 40px") const;

  // Uses the first field as the question, which goes above whatever is added next. Returns the other fields.
  std::vector<std::string> Ask(const WordLine& line, size_t least, size_t most);

  void AddText(const WordLine& line, Block block, const std::string& layoutType = "custom");
  // Adds an element to type in, with the line's hints.
  void AddInput(const WordLine& line, Block block, Check check);
  // Adds a model, with the line's hints. Only models can have "show" before them. Some need their own type of layout.
  void AddModel(const WordLine& line, CDElement model, Check check, CDLayout own = {.type = "custom"});
  // Adds a task that is marked as a whole, or a section.
  void AddLayout(const WordLine& line, CDLayout layout);
  // Highlights the next lines, each in one of these colours.
  void LightNextLines(const WordLine& line, std::vector<std::string> colours);

 private:
  // A line that lights up for the phrase of this colour, which is in a "point:" line above it.
  struct LitLine {
    size_t layoutIndex;
    bool isInRightColumn;
    std::string colour;
  };

  void AddLine(LessonLine written, bool nextIsBeside);
  void Place(const WordLine& line, Block block, CDLayout layout);
  CDLayout& LayoutFor(CDLayout own);
  void PlaceQuestion();
  void SetOnElement(const WordLine& line, CDElement& element, Check check);
  void SetOnPage(const WordLine& line, bool layoutIsMain);
  void LightLastLine();
  void NeedAllLit() const;
  void NoteAssets(const lessons::Place& place, size_t firstLayout);
  void NoteAssets(const CDElement& element, const lessons::Place& place);
  std::vector<CDHighlight> Highlights() const;

  ConceptData data;
  MadeLesson made;
  Block question;
  bool isShown = false, isBeside = false, inColumn = false;  // of the current line
  std::vector<std::string> coloursToLight;
  std::optional<lessons::Place> pointInSection;
  std::vector<LitLine> litLines;
};

void Need(bool holds, std::string_view problem);
void NeedBetween(std::string_view what, int value, int least, int most);

// Adds the clip for exactly the text that a speaker button reads.
void AddSpeech(LessonAssets& assets, const std::string& spoken, CurriculumProduct product);
void AddPicture(LessonAssets& assets, const std::string& name, const lessons::Place& place);

// There are only these two pictures for counters.
inline const std::string redCounter = "CounterRed", yellowCounter = "CounterYellow";

}  // namespace lessons::scrolling
