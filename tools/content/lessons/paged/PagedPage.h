// Builds a page of a paged lesson, line by line. Until Finish() centres the page, y is 0 at its top and negative below.
#pragma once

#include <functional>

#include "concepts/paged/CEStructures.h"
#include "engine/values/Geometry.h"
#include "engine/values/Random.h"
#include "tools/content/lessons/LessonWords.h"
#include "tools/content/lessons/RecordKeys.h"

namespace lessons::paged {

using namespace CEStructures;

inline constexpr float pageWidth = 1200, pageHeight = 600;
// Less than the page's width, because the app enlarges pages that only have text by a fifth, in any window.
inline constexpr float textWidth = 1080;
inline constexpr float usualGapAbove = 32;
inline constexpr char silent[] = " ";

// A place on the page: its top left corner and its size.
struct Slot {
  float x = 0, y = 0, width = 0, height = 0;
  Slot Inset(float by) const { return {x + by, y - by, width - 2 * by, height - 2 * by}; }
};

class PagedPage {
 public:
  // Carries out a "set" line, once everything on the page has its place.
  using Settable = std::function<void(PagedPage&, const Setting&)>;

  PagedPage(CurriculumProduct product, int fontSize, int tagsBefore)
      : product(product), fontSize(fontSize), tags(tagsBefore) {}

  const CurriculumProduct product;
  const int fontSize;
  int tags;  // how many tag numbers the lesson has used so far
  bool isTooWide = false;
  ACDPage record;
  std::vector<CEEvent> events;

  void AddLine(const WordLine& line);
  bool Fits() const { return !isTooWide && used <= pageHeight; }
  void Finish();  // centres the page, and carries out the "set" lines

  // --- For the functions that add a line
  Slot Take(Vec2 size, float gapAbove = usualGapAbove);  // below everything so far, centred
  std::string NextNumber();                              // returns the number for the next tag: "01"
  // Return a name for the product's colour or one of its tints, such as "orange", "orange-0.2" and "dark-orange-0.4".
  std::string Colour() const;
  std::string PaleColour() const { return Colour() + "-0.2"; }
  std::string DarkColour() const { return "dark-" + Colour() + "-0.4"; }
  // Returns the numbers below `count` in a random order, which is the same at every build.
  std::vector<size_t> Mixed(size_t count);

  template <class Record>
  Settable Add(std::vector<Record> ACDPage::* list, Record element) {
    if constexpr (requires { element.z; }) element.z = ++depth;
    (record.*list).push_back(std::move(element));
    return [list, index = (record.*list).size() - 1](PagedPage& page, const Setting& setting) {
      Set((page.record.*list)[index], setting);
    };
  }
  Settable AddEvent(CEEvent event);

  // What the "set" lines below the current line can change.
  struct Targets {
    Settable main, event;
    std::vector<Settable> boxes;  // in the order in which the writer lists them
  } targets;

 private:
  float used = 0;
  int depth = 0;
  RandomGenerator chance{0};
  std::vector<std::pair<Settable, Setting>> settings;

  Settable TargetOf(const Setting& setting) const;
};

}  // namespace lessons::paged
