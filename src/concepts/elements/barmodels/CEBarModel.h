// Base class of both bar models. Offers values in the toolbox, puts them into pieces and checks the answer.
#pragma once

#include "concepts/elements/barmodels/BarModel.h"
#include "concepts/scrolling/Element.h"

class CEBarModel : public Element, public HandlesPointerClick {
 public:
  static constexpr int valueButtonCount = 5;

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

  void OnValueTapped(TBButton& button) override;
  bool TryBeginValueDrag(TBButton& button) override;
  void OnValueDropped(TBButton& button, const PointerEvent& event) override;
  void OnPointerDown(const PointerEvent& event) override;
  void OnPointerClick(const PointerEvent& event) override;

  FIELDS(model, barTemplate, labelTemplate)

 protected:
  // The comma-separated fields of one of the record's rows. If there are too few, `standard` is used instead.
  struct Fields {
    Fields(const std::string& row, const std::string& standard);
    float Number(size_t field) const;
    bool Flag(size_t field) const { return texts[field] == "1"; }
    bool IsSolved() const;  // true if the piece is solved from the start
    std::vector<std::string> texts;
  };
  // The positions of the fields in a row.
  struct AnyField {
    static constexpr size_t value = 0, fillByUser = 2;
  };
  struct BarField : AnyField {  // also for parts, but they have no `partCount`
    static constexpr size_t isShowing = 1, colour = 3, customLabel = 4, partCount = 5;
  };
  struct LabelField : AnyField {  // only comparisons have the last two
    static constexpr size_t startPoint = 1, customLabel = 3, hasBracket = 4, isForOneBar = 5;
  };
  static constexpr float labelExtent = 104;  // space taken up by a label above or below the bars

  virtual Rect Build() = 0;  // creates the pieces; returns the area that they take up in `model`
  // Creates a piece from a row.
  template <class Piece>
  Ref<Piece> Add(const Template& kind, const Fields& row, size_t customLabelField) {
    Ref<Piece> piece = Instantiate<Piece>(kind, model.Get());
    Fill(*piece, row, customLabelField);
    return piece;
  }
  static bool NearlyEqual(float a, float b) { return std::abs(a - b) < 0.01f; }

 private:
  struct Offer {
    std::string text;
    int buttonIndex = 0;
  };
  std::vector<Offer> offers;  // the missing values, then the distractors

  void Fill(BarModel& piece, const Fields& row, size_t customLabelField);
  void FitIntoFrame(const Rect& bounds);
  std::vector<Ref<BarModel>> Targets() const;
  void UpdateFillableLabels();
  void AssignValuesToButtons();
  std::vector<Ref<TBButton>> Buttons() const;
  Ref<TBButton> SelectedButton() const;
  void Place(TBButton& button, BarModel& target);
};
