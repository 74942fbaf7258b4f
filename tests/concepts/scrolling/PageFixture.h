// A scrolling lesson of a test's own, on the real page:
//
//   TEST_F(ScrollingPageTest, …) {
//     OpenLesson("clock: Show it. | 3:30");   // lines as a teacher writes them, or Open(ConceptData)
//     app.Tap(page->toolbox->gradeButton);
#pragma once

#include <gtest/gtest.h>

#include "concepts/scrolling/TaskPlayer.h"
#include "support/TemporaryFolder.h"
#include "support/WholeApp.h"

class ScrollingPageFixture : public testing::Test {
 protected:
  explicit ScrollingPageFixture(const std::string& product = "maths");

  // The record that the builder makes of these lines. Pictures must be those of some shipped lesson.
  static ConceptData LessonOf(const std::string& lines, bool isMaths = true);
  void OpenLesson(const std::string& lines) { Open(LessonOf(lines, product == "maths")); }
  void Open(const ConceptData& lesson);
  void Load(const std::string& document);  // and does not wait

  template <class T>
  Ref<T> Nth(size_t index = 0) {
    return page->page->GetAllBelow<T>().at(index);
  }

  const std::string product;
  TemporaryFolder folder;
  WholeApp app;
  Ref<ScrollingConceptManager> page;
};
