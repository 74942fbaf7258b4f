// Opens a scrolling lesson that the test writes, on the real page:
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

  // Returns the lesson that the builder makes from these lines. Its pictures must also occur in a shipped lesson.
  static ConceptData LessonOf(const std::string& lines, bool isMaths = true);
  // Returns the layout of the lesson's last line. Only the heading at the end of the page comes after it.
  static CDLayout& LastLayoutOf(ConceptData& lesson) { return lesson.layouts.at(lesson.layouts.size() - 2); }
  static CDLayout LayoutOf(const std::string& line) {
    ConceptData lesson = LessonOf(line);
    return LastLayoutOf(lesson);
  }
  void OpenLesson(const std::string& lines) { Open(LessonOf(lines, product == "maths")); }
  void Open(const ConceptData& lesson);
  void Load(const std::string& document);  // doesn't wait until it's loaded

  template <class T>
  Ref<T> Nth(size_t index = 0) {
    return page->page->GetAllInSubtree<T>().at(index);
  }

  // Opens a lesson with a single task, and scrolls the task into view.
  template <class T>
  T& OpenTask(const std::string& lines) {
    OpenLesson("your turn\n" + lines);
    EXPECT_TRUE(ScrollTo(app, *page, *Nth<T>()->object));
    return *Nth<T>();
  }

  // These wait until everything has stopped moving.
  void Tap(const Hand::Target& target) {
    app.Tap(target);
    app.Settle();
  }
  void Drag(const Hand::Target& from, const Hand::Target& to) {
    app.Drag(from, to);
    app.Settle();
  }
  void Check() { Tap(page->toolbox->gradeButton); }
  void Reset() { Tap(page->toolbox->resetButton); }

  const std::string product;
  TemporaryFolder folder;
  WholeApp app;
  Ref<ScrollingConceptManager> page;
};
