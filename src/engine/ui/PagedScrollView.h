// A scroll view that always stops at one of its pages.
//
//   <pages size="1200 700" page="PageChanged" nextButton="nextButton">
//     <row name="content" anchor="left high"> <repeat count="4"><object size="1200 700"> … </object></repeat> </row>
//   </pages>
//   <button name="nextButton"/>
//
// The pages are the active children of the content.
// nextButton, previousButton   optional buttons: found by name below this object, or given as a path. They are
//                              disabled on the last and the first page
// page                         an action that gets the number of the new page, starting at 0
//
// The mouse wheel turns one page, and the next only after a short rest. When disabled, it ignores the finger and its
// buttons, but GoToPage still works. Everything else works as in ScrollView.
#pragma once

#include "engine/ui/ScrollView.h"
#include "engine/widgets/Button.h"

class PagedScrollView : public ScrollView {
 public:
  OptionalRef<Button> nextButton, previousButton;
  Event<int> onPage;

  PagedScrollView() { horizontal = true, vertical = false; }

  int Page() const { return page; }
  std::vector<Ref<SceneObject>> Pages() const;
  // Calls onPage even if this page is already showing, so a screen can start by going to page 0.
  void GoToPage(int pageIndex, bool animated = true);
  void Next() { Turn(1); }
  void Previous() { Turn(-1); }

  void Awake() override;

  FIELDS(nextButton, previousButton, onPage)
  ACTIONS(Next, Previous, GoToPage)

 protected:
  void OnDragEnded() override;
  void Rest() override;
  void OnWheelTurned(Vec2 notches) override;

 private:
  // What the mouse wheel has done since it last rested.
  struct WheelMovement {
    double lastTurn = 0;  // game time
    float notches = 0;
    bool hasTurnedPage = false;
  };

  int page = 0;
  WheelMovement wheel;

  void Turn(int pageDelta);
  int PageToStopAt() const;
  Vec2 OffsetThatCentres(const SceneObject& shownPage) const;
  void UpdateButtons(int pageCount);
};
