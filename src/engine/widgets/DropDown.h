// A field that opens a list to choose from.
//
//   <dropdown name="region" size="600 112" change="OnRegionChosen">
//     <text name="caption" stretch="32 96 0 0"/>  <image name="captionPicture" …/>
//     <shape name="list" active="no" anchor="bottom" pivot="0.5 1" at="0 -8" size="600 480">
//       <button name="row" component="DropDownRow" anchor="top" pivot="0.5 1" size="584 96">
//         <text name="label" stretch="24 24 0 0"/>  <shape name="mark" stretch="0"/>
//       </button>
//     </shape>
//     <list field="options"> <item text="Europe" picture="flags/eu"/> </list>
//   </dropdown>
//
// `list` with its single row is a template: opening makes a copy with a row for each option. The copy is as tall as its
// rows, but no taller than the template. If there may be more rows than fit, put the row into a scroll view. If there
// is no room below, the list opens upwards. Touching anywhere else closes it.
#pragma once

#include "engine/drawing/graphics/Image.h"
#include "engine/text/TextGraphic.h"
#include "engine/widgets/Pressable.h"

struct DropDownOption {
  std::string text;
  Picture picture;
  RECORD(text, picture)
};

class DropDownRow : public Component {
 public:
  OptionalRef<TextGraphic> label;  // plain text or a formula
  OptionalRef<Image> picture;
  OptionalRef<SceneObject> mark;  // shown on the chosen row
  void Show(const DropDownOption& option, bool isChosen);
  FIELDS(label, picture, mark)
};

class DropDown : public Pressable, public HandlesPointerClick {
 public:
  Event<int> onChange;
  Event<> onOpen, onClose;

  const std::vector<DropDownOption>& Options() const { return options; }
  void SetOptions(std::vector<DropDownOption> value);
  void AddOption(DropDownOption option);

  int Chosen() const { return chosen; }  // -1: none
  std::string ChosenText() const { return ChosenOption().text; }
  void SetChosen(int optionIndex);  // doesn't call onChange
  void Choose(int optionIndex);     // as if the child had chosen it

  bool IsOpen() const { return bool(openList); }
  void Open();
  void Close();
  const Ref<SceneObject>& OpenedList() const { return openList; }  // empty while closed
  const Ref<SceneObject>& Blocker() const { return blocker; }      // catches touches outside the list

  void Awake() override;
  void OnDisable() override;
  void OnPointerClick(const PointerEvent& event) override;

  FIELDS(options, chosen, caption, captionPicture, list, onChange, onOpen, onClose)
  ACTIONS(Open, Close, SetChosen, Choose)

 private:
  std::vector<DropDownOption> options;
  int chosen = -1;
  OptionalRef<TextGraphic> caption;
  OptionalRef<Image> captionPicture;
  Ref<SceneObject> list;
  Ref<SceneObject> openList, blocker;

  DropDownOption ChosenOption() const;  // empty if nothing is chosen
  void UpdateCaption();
  void MakeBlocker();
  SceneObject& TemplateRow() const;
  float MarginAboveRows() const;
  float MakeRows();
  void AddRow(SceneObject& templateRow, int optionIndex);
  void PlaceList(float neededHeight);
  float ChooseListTop(float listHeight) const;
};
