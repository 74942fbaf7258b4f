// A scroll view that always comes to rest on one of its pages.
//
//   <pages size="1200 700" page="PageChanged">
//     <row name="content" anchor="left high"> <repeat count="4"><object size="1200 700"> … </object></repeat> </row>
//   </pages>
//   <button name="nextButton"/>
//
// The pages are the shown children of the content.
// nextButton, previousButton   buttons, if there are any: by name below it, or given as a path. They are off on
//                              the last and the first page
// page                         an action that hears the number of a new page, counted from 0
//
// Switched off, it follows neither the finger nor its buttons; GoTo still works. All else is as with ScrollView.
#pragma once

#include "engine/ui/ScrollView.h"
#include "engine/widgets/Button.h"

class PagedScrollView : public ScrollView {
 public:
  Optional<Button> nextButton, previousButton;
  Event<int> onPage;

  PagedScrollView() { horizontal = true, vertical = false; }

  int Page() const { return page; }
  std::vector<Ref<SceneObject>> Pages() const;
  // The event comes for the page that is there already too, so that a screen can begin by going to page 0.
  void GoTo(int number, bool animated = true);
  void Next() { Turn(1); }
  void Previous() { Turn(-1); }

  void Awake() override;

  FIELDS(nextButton, previousButton, onPage)
  ACTIONS(Next, Previous, GoTo)

 protected:
  void LetGo() override;
  void Rest() override;

 private:
  int page = 0;

  void Turn(int by);
  Vec2 OffsetOf(const SceneObject& shown) const;
  void SetButtons();
};
