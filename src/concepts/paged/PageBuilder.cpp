#include "concepts/paged/PageBuilder.h"

#include "concepts/ConceptAudio.h"
#include "concepts/paged/PagedConceptManager.h"
#include "concepts/paged/elements/ConceptElement.h"

namespace paged {
namespace {

using namespace CEStructures;

class PageBuilder {
 public:
  PageBuilder(PagedConceptManager& manager, SceneObject& page) : manager(manager), page(page) {}

  template <class Record>
  void AddAll(const std::vector<Record>& records, const Template& source, const std::string& name) {
    int number = 0;
    for (const Record& record : records) {
      const auto element = Instantiate<ConceptElement>(source, &page);
      element->object->name = name + std::to_string(++number);
      element->conceptManager = &manager;
      element->eventTag = record.eventTag;
      if constexpr (requires { record.rightEventTag; }) {
        element->rightEventTag = record.rightEventTag;
        element->wrongEventTag = record.wrongEventTag;
      }
      if constexpr (requires { record.rotation; }) element->object->SetRotation(record.rotation);
      if constexpr (requires { record.z; }) PlaceByDepth(*element, record.z);
      element->SetXPosition(record.x);
      element->SetYPosition(record.y);
      Configure(*element, record);  // needs the position, as a line's end is relative to it
    }
  }

 private:
  PagedConceptManager& manager;
  SceneObject& page;
  std::vector<int> depths;  // z of each element that has one; these are the page's first children

  // Pictures are added first, and keep the document's order among themselves, whatever their z.
  void PlaceByDepth(ConceptElement& element, int z) {
    element.orderOnPage = z;
    const bool isPicture = element.type == ConceptElement::Kind::Image;
    if (isPicture) return depths.push_back(z);
    const auto firstInFront = std::ranges::find_if(depths, [=](int other) { return other > z; });
    const int siblingIndex = firstInFront - depths.begin();
    element.object->SetSiblingIndex(siblingIndex);
    depths.push_back(z);
    std::ranges::sort(depths);
  }

  void Configure(ConceptElement& element, const ACDImage& image) {
    element.SetSprite(image.sprite, image.width);
    element.SetColor(image.color);
    element.SetAudioKeys(manager.GetAudioKeys(image.spokenText));
  }

  void Configure(ConceptElement& element, const ACDText& text) {
    element.SetColor(text.color);
    element.SetFontSize(text.fontSize);
    element.SetText(text.text);
    element.SetFixedWidth(text.fixedWidth);  // otherwise, SetWidth does nothing
    element.SetLeftAlign(text.leftAlign);
    element.SetLineSpacing(text.lineSpacing);
    element.SetWidth(2.f * text.width);
    element.SetAudioKeys(manager.GetAudioKeys(SpokenTextOf(text)));
  }

  static std::string SpokenTextOf(const ACDText& text) {
    const bool isSilent = !text.spokenText.empty() && text.spokenText.find_first_not_of(' ') == std::string::npos;
    if (isSilent) return "";
    return ConceptAudio::ProcessValue(text.spokenText).empty() ? text.text : text.spokenText;
  }

  void Configure(ConceptElement& element, const ACDPickerWheel& wheel) {
    element.SetColor(wheel.color);
    element.SetOptions(wheel.rightOptions, wheel.wrongOptions);
    element.SetFontSize(wheel.fontSize);
  }

  void Configure(ConceptElement& element, const ACDBox& box) {
    element.SetWidth(box.width);
    element.SetHeight(box.height);
    element.SetLineThickness(box.borderThickness);
    element.SetColor(box.color);
    element.SetBorderColor(box.borderColor);
  }

  void Configure(ConceptElement& element, const ACDFraction& fraction) {
    element.SetColor(fraction.color);
    element.SetFontSize(fraction.fontSize);
    element.SetNumerator(fraction.numerator);
    element.SetDenominator(fraction.denominator);
    element.SetInteger(fraction.integer);
    element.SetLineSpacing(fraction.lineSpacing);
    element.SetAudioKeys(manager.GetAudioKeys(fraction.spokenText));
  }

  void Configure(ConceptElement& element, const ACDLine& line) {
    element.SetColor(line.color);
    element.curveHeight = line.curveHeight;
    element.curveIncline = line.curveIncline;
    element.SetLineThickness(line.thickness);
    element.SetX2Position(line.x2);
    element.SetY2Position(line.y2);
    element.SetDotted(line.dotted);
    element.SetStartArrow(line.startArrow);
    element.SetEndArrow(line.endArrow);
  }

  void Configure(ConceptElement& element, const ACDBracket& bracket) {
    element.SetWidth(bracket.width);
    element.SetHeight(bracket.height);
    element.SetLineThickness(bracket.thickness);
    element.SetColor(bracket.color);
  }

  void Configure(ConceptElement& element, const ACDNumberline& numbers) {
    element.SetRange(numbers.min, numbers.max, numbers.overrideNumbers);
    element.SetTileWidth(numbers.tileWidth);
    element.SetCorrectNumbers(numbers.correctNumbers);
    element.SetCorrectColor(numbers.correctColor);
    element.SetPreselectColor(numbers.preselectColor);
    element.SetPreselectedNumbers(numbers.preselectedNumbers);
    element.UpdateNumberColors();
  }

  void Configure(ConceptElement& element, const ACDJigsaw& jigsaw) {
    element.UpdateJigsaws(jigsaw);
    element.SetColor(jigsaw.color);
  }
};

}  // namespace

void BuildPage(PagedConceptManager& manager, SceneObject& page, const CEStructures::ACDPage& record) {
  PageBuilder builder(manager, page);
  builder.AddAll(record.images, manager.imageTemplate, "Image");
  builder.AddAll(record.texts, manager.textTemplate, "Text");
  builder.AddAll(record.pickerWheels, manager.pickerWheelTemplate, "PW");
  builder.AddAll(record.boxes, manager.boxTemplate, "Box");
  builder.AddAll(record.linkings, manager.linkingTemplate, "Linking");
  builder.AddAll(record.fractions, manager.fractionTemplate, "Fraction");
  builder.AddAll(record.lines, manager.lineTemplate, "Line");
  builder.AddAll(record.brackets, manager.bracketTemplate, "Bracket");
  builder.AddAll(record.numberlines, manager.numberlineTemplate, "Numberline");
  builder.AddAll(record.jigsaws, manager.jigsawTemplate, "Jigsaw");
}

}  // namespace paged
