// An element on a page of a paged lesson. Its template defines which kind it is, and the page builder sets it up from
// its record. The pivot is the top left corner.
#pragma once

#include <string>
#include <vector>

#include "concepts/paged/CEStructures.h"
#include "engine/input/Pointer.h"
#include "engine/objects/Layouts.h"
#include "engine/tasks/Task.h"

class ACUIJigsaw;
class ACUINumberline;
class PagedConceptManager;

namespace paged {
Color WheelColour(const std::string& shade);  // `shade` is "light", "medium" or "dark"; each product has its own
}

class ConceptElement : public Component, public HandlesPointerDown {
 public:
  enum class Kind { Text, Image, Fraction, Box, Linking, Line, Bracket, PickerWheel, Numberline, Jigsaw };

  Kind type = Kind::Text;
  Template tileTemplate, jigsawPieceTemplate;
  Ref<PagedConceptManager> conceptManager;
  std::string eventTag, rightEventTag, wrongEventTag;  // triggered by a tap, a right and a wrong answer
  int orderOnPage = 0;

  // --- All kinds (ConceptElement.cpp). Colours are keys of BrandColor::explanationColors; others are ignored.
  void SetXPosition(float x);
  void SetYPosition(float y);
  void SetColor(const std::string& key);
  void SetAudioKeys(std::vector<std::string> keys);
  const std::vector<std::string>& AudioKeys() const { return audioKeys; }
  // The child can still tap an invisible element, which may make it appear.
  void SetVisible(bool visible);
  bool IsVisible() const;
  void StartOver();  // called when its page is shown
  void Answer(bool isCorrect);
  void OnPointerDown(const PointerEvent& event) override;

  // --- Boxes, pictures, text and fractions (ConceptElement.cpp)
  void SetWidth(float width);
  void SetHeight(float height);
  void SetLineThickness(int thickness);
  void SetBorderColor(const std::string& key);
  Task<void> SetSprite(std::string name, int width);  // inactive until the picture has loaded
  void SetFontSize(float size);
  void SetText(const std::string& text);
  void SetFixedWidth(bool fixed);
  void SetLeftAlign(bool left);
  void SetLineSpacing(float spacing);
  void SetNumerator(const std::string& text);
  void SetDenominator(const std::string& text);
  void SetInteger(const std::string& text);

  // --- Lines (ACUILine.cpp)
  float curveHeight = 0, curveIncline = 50;
  void SetX2Position(float x);
  void SetY2Position(float y);
  void SetDotted(bool dotted);
  void SetStartArrow(bool shown);
  void SetEndArrow(bool shown);

  // --- Number lines (ACUINumberline.cpp)
  void SetRange(int min, int max, const std::string& overrideNumbers);
  void SetTileWidth(float width);
  void SetCorrectNumbers(const std::string& list);
  void SetCorrectColor(const std::string& key) { correctColor = key; }
  void SetPreselectColor(const std::string& key) { preselectColor = key; }
  void SetPreselectedNumbers(const std::string& list);
  void UpdateNumberColors();  // call after the setters above
  void OnNumberTapped(const std::string& number);

  // --- Picker wheels (WheelElement.cpp)
  void SetOptions(const std::string& right, const std::string& wrong);
  const std::vector<std::string>& GetOptions();  // in the picker's order, which is only shuffled once
  std::string SelectedOption() const;
  void ScrollTo(const std::string& value);  // selects this option, and shows it in the wheel
  void Choose(const std::string& option);   // also answers the task

  // --- Jigsaws (JigsawElement.cpp)
  void UpdateJigsaws(const CEStructures::ACDJigsaw& record);  // creates the pieces; only call this once
  void OnPieceDropped(ACUIJigsaw& piece);

  FIELDS(type, tileTemplate, jigsawPieceTemplate)

 private:
  std::vector<std::string> audioKeys;
  bool fixedWidth = false;
  float fontSize = 28, lineSpacing = 0;
  void SizeFractionParts();

  float x2 = 0, y2 = 0;
  void PlaceLineEnd();

  std::string preselectColor = "blue", correctColor = "yellow";
  std::vector<std::string> correctNumbers, preselectedNumbers;
  std::vector<std::string> highlightedNumbers;  // the correct numbers that the child has found
  void AddTile(const std::string& label);
  void PaintTile(ACUINumberline& tile) const;

  std::vector<std::string> rightOptions, wrongOptions, modalOptions;
  void ApplyWheelColours();
  void FitWheelToOptions();
  void ScrollToSelectedRow();

  std::vector<std::string> jigsaws;                 // the row's labels, in the right order
  std::vector<Ref<ACUIJigsaw>> sortedItems;         // the row's pieces by position; null if not there yet
  int connectorType = 1;                            // the shape of the pieces' tabs
  int leftJigsawIndex = -1, rightJigsawIndex = -1;  // the next free positions at both ends
  bool IsJigsawComplete() const { return leftJigsawIndex > rightJigsawIndex; }
  void SetJigsawColour(const std::string& key);
  void ResetJigsaw();
  void PlacePiece(ACUIJigsaw& piece, bool atLeftEnd);
  void FinishJigsaw();
};
