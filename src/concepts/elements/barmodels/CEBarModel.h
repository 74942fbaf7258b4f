// What the two bar models share: the values of the toolbox, putting them into pieces, and the check.
#pragma once

#include "concepts/elements/barmodels/BarModel.h"
#include "concepts/scrolling/Element.h"

class CEBarModel : public Element, public HandlesPointerClick {
 public:
  static constexpr int valueButtons = 5;

  Ref<SceneObject> model;
  Template barTemplate, labelTemplate;
  std::vector<Ref<BarModel>> pieces;  // parts or bars, then labels

  bool AllowReset() const override { return true; }
  bool AllowHint() const override { return true; }
  bool IsStatic() const override { return record.isStatic || Targets().empty(); }
  void SetUpProperties() override;
  void Grade() override;
  void Reset() override;
  void UpdateToolbox();

  void ValueTapped(TBButton& button) override;
  bool ValueLifted(TBButton& button) override;
  void ValueDropped(TBButton& button, const PointerEvent& event) override;
  void OnPointerDown(const PointerEvent& event) override;
  void OnPointerClick(const PointerEvent& event) override;

  FIELDS(model, barTemplate, labelTemplate)

 protected:
  // The fields of a line of the record. One that has too few is replaced by the standard one.
  struct Fields {
    Fields(const std::string& row, const std::string& standard);
    float Number(size_t field) const;
    bool Flag(size_t field) const { return texts[field] == "1"; }
    std::vector<std::string> texts;
  };
  static constexpr float labelReach = 104;  // of a label above or below the bars

  virtual Rect Build() = 0;  // the pieces; gives the room that they take in `model`
  // The last two fields of the standard row say whether it is correct and graded.
  template <class Piece>
  Ref<Piece> Add(const Template& kind, const Fields& row, size_t customLabelField) {
    Ref<Piece> piece = Instantiate<Piece>(kind, model.Get());
    Fill(*piece, row, customLabelField);
    return piece;
  }
  static bool IsSame(float a, float b) { return std::abs(a - b) < 0.01f; }

 private:
  struct Offer {
    std::string text;
    int buttonIndex = 0;
  };
  std::vector<Offer> offers;  // the missing values, then the distractors

  void Fill(BarModel& piece, const Fields& row, size_t customLabelField);
  std::vector<Ref<BarModel>> Targets() const;
  void UpdateFillableLabels();
  void ChooseOffers();
  std::vector<Ref<TBButton>> Buttons() const;
  Ref<TBButton> SelectedButton() const;
  void Place(TBButton& button, BarModel& target);
};
