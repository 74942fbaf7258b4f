#include "WidgetsTest.h"
#include "engine/text/Text.h"
#include "engine/text/formulas/FormulaText.h"
#include "engine/widgets/DropDown.h"
#include "engine/widgets/TextField.h"

namespace {
struct TextFieldFixture : WidgetFixture {
  std::string heard;
  Ref<TextField> Make(const std::string& attributes) {
    auto field = Show("<object component='TextField Image' size='600 100' " + attributes + R"(>
        <text name="label" anchor="left" at="20 0" size="560 100" font="body 40"/>
        <text name="placeholder" text="Name"/></object>)")
                     ->Get<TextField>();
    field->onChange.Add(field.Get(), [this](const std::string& text) { heard += "change:" + text + " "; });
    field->onSubmit.Add(field.Get(), [this](const std::string& text) { heard += "submit:" + text + " "; });
    field->onEnd.Add(field.Get(), [this](const std::string& text) { heard += "end:" + text + " "; });
    field->onSelect.Add(field.Get(), [this] { heard += "select "; });
    field->onDeselect.Add(field.Get(), [this] { heard += "deselect "; });
    return field;
  }
  static void Press(std::initializer_list<Key> keys) {
    for (Key key : keys) Input::ReportKeyPressed(key);
    for (Key key : keys) Input::ReportKeyReleased(key);
  }
};
}  // namespace

TEST_F(TextFieldFixture, OnlyReportsChangesByTheChild) {
  auto field = Make("limit='4'");
  Input::ReportCharactersTyped("x");  // ignored, because the field isn't being edited yet
  Tap(*field->object);
  Input::ReportCharactersTyped("Zoé");
  Press({Key::Backspace});
  field->SetText("Ada");
  Input::ReportCharactersTyped("mant");
  EXPECT_EQ(field->GetText(), "Adma");  // the caret stayed where it was, and there's only room for four characters
  Press({Key::KeypadEnter});
  EXPECT_EQ(heard, "select change:Zoé change:Zo change:Adma submit:Adma end:Adma deselect ");
  EXPECT_FALSE(Input::Focus());

  heard.clear();
  Tap(*field->object);
  Tap(*field->object, {0, 300});  // outside the field
  EXPECT_EQ(heard, "select end:Adma deselect ");
}

TEST_F(TextFieldFixture, PlaceholderIsOnlyShownWhileTheFieldIsEmpty) {
  auto field = Make("text='Ada'");
  EXPECT_FALSE(field->Placeholder()->object->ActiveSelf());
  field->SetText("");
  EXPECT_TRUE(field->Placeholder()->object->ActiveSelf());
}

TEST_F(TextFieldFixture, OnlyAcceptsWhatItsTypeAndValidatorAllow) {
  auto field = Make("kind='WholeNumber'");
  field->Type("-1x2-,3");
  EXPECT_EQ(field->GetText(), "-123");
  field->SetCaret(0);
  field->Type("4-");
  EXPECT_EQ(field->GetText(), "-123") << "nothing can go before the minus";

  field->SetText("");
  field->SetKind(FieldKind::Password);
  constexpr int rejected = 0;
  auto onlyCapitals = [](const std::string&, int, char32_t typed) {
    return typed == ' ' ? rejected : std::toupper(typed);
  };
  field->SetCharacterFilter(field.Get(), onlyCapitals);
  field->Type("a b\n<b>");
  EXPECT_EQ(field->GetText(), "AB<B>");
  EXPECT_EQ(field->Label()->GetText(), "•••••");
}

TEST_F(TextFieldFixture, CaretIsPlacedByATapAndShiftSelectsText) {
  auto field = Make("text='one two'");
  const SceneObject& label = *field->Label()->object;
  const float leftOfT = field->Label()->Layout().Characters()[4].box.Left();
  Tap(*field->object, label.ConvertPointTo(*field->object, {leftOfT + 1, 0}));
  EXPECT_EQ(field->Caret(), 4);
  const auto drawnCaret = label.Find("Caret")->Get<Graphic>();
  EXPECT_NEAR(drawnCaret->object->ConvertPointTo(label, drawnCaret->DrawnBounds().Centre()).x, leftOfT, 2);

  Press({Key::LeftShift, Key::Right});
  EXPECT_EQ(field->SelectedText(), "t");
  Press({Key::LeftShift, Key::End});
  EXPECT_EQ(field->SelectedText(), "two");
  Input::ReportCharactersTyped("six");
  EXPECT_EQ(field->GetText(), "one six") << "typing replaces the selected text";
}

TEST_F(TextFieldFixture, LetterWithACombiningAccentIsOneLetter) {
  auto field = Make("");
  Tap(*field->object);
  Input::ReportCharactersTyped("one e\u0301");
  EXPECT_EQ(field->GetText(), "one e\u0301");
  Press({Key::Left});
  EXPECT_EQ(field->Caret(), 4);
  Press({Key::Delete});
  EXPECT_EQ(field->GetText(), "one ");
}

TEST_F(TextFieldFixture, LongTextScrollsToKeepTheCaretInViewUntilEditingEnds) {
  auto field = Make("");
  const Vec2 usualPosition = field->Label()->object->Position();
  Tap(*field->object);
  field->Type("a long text that does not fit in the little room that there is");
  EXPECT_LT(field->Label()->object->Position().x, usualPosition.x - 100);

  const auto copy = Duplicate(field);
  EXPECT_FALSE(copy->IsEditing());
  EXPECT_EQ(copy->Label()->object->Position(), usualPosition) << "a copy isn't being edited, so it doesn't scroll";

  field->EndEditing();
  EXPECT_EQ(field->Label()->object->Position(), usualPosition);
}

namespace {
struct DropDownFixture : WidgetFixture {
  Ref<DropDown> Make(const std::string& place) {
    return Show("<object component='DropDown Image' size='400 100' " + place + R"(>
        <text name="caption"/>
        <object name="list" component="Image" active="no" anchor="bottom" pivot="0.5 1" at="0 -10" size="400 320">
          <object component="DropDownRow Image" name="row" anchor="top" pivot="0.5 1" at="0 -8" size="400 100">
            <text name="label"/></object>
        </object>
        <list field="options"><item text="Europe"/><item text="Asia"/></list></object>)")
        ->Get<DropDown>();
  }
};
}  // namespace

TEST_F(DropDownFixture, ReportsAndShowsTheChildsChoice) {
  auto dropDown = Make("");
  int heard = -1;
  dropDown->onChange.Add(dropDown.Get(), [&](int option) { heard = option; });
  dropDown->SetChosen(0);
  EXPECT_EQ(heard, -1) << "the child hasn't chosen anything yet";

  const size_t childrenWhenClosed = dropDown->object->ChildCount();
  Tap(*dropDown->object);
  ASSERT_TRUE(dropDown->IsOpen());
  Tap(*dropDown->OpenedList()->Find("row1"));
  EXPECT_EQ(heard, 1);
  EXPECT_EQ(dropDown->object->Find("caption")->Get<Text>()->GetText(), "Asia");
  EXPECT_EQ(dropDown->object->ChildCount(), childrenWhenClosed) << "nothing of the open list may remain";

  Tap(*dropDown->object);
  Tap(*dropDown->object, {0, 400});  // outside the field and its list
  EXPECT_FALSE(dropDown->IsOpen());
}

TEST_F(DropDownFixture, TapOnTheOpenFieldClosesItEvenIfTheChildTapsTwice) {
  auto dropDown = Make("");
  constexpr double untilNextTapCounts = 0.5;
  Tap(*dropDown->object);
  Tap(*dropDown->object);
  EXPECT_TRUE(dropDown->IsOpen()) << "a double tap opens the list";

  Wait(untilNextTapCounts);
  Tap(*dropDown->object);
  EXPECT_FALSE(dropDown->IsOpen());
  Tap(*dropDown->object);
  EXPECT_FALSE(dropDown->IsOpen()) << "a double tap closes it";

  Wait(untilNextTapCounts);
  Tap(*dropDown->object);
  EXPECT_TRUE(dropDown->IsOpen());
}

TEST_F(DropDownFixture, OpensBelowTheFieldOrAboveItIfThereIsNoRoom) {
  constexpr float gap = 10, margin = 8, rowHeight = 100;  // as in the layout
  auto dropDown = Make("");
  Tap(*dropDown->object);
  ASSERT_TRUE(dropDown->IsOpen());
  EXPECT_EQ(dropDown->OpenedList()->Height(), margin + 2 * rowHeight + margin);
  EXPECT_FLOAT_EQ(dropDown->OpenedList()->CanvasBounds().Top(), dropDown->object->CanvasBounds().Bottom() - gap);

  auto low = Make("anchor='bottom' at='0 100'");
  low->Open();
  EXPECT_FLOAT_EQ(low->OpenedList()->CanvasBounds().Bottom(), low->object->CanvasBounds().Top() + gap);
}

TEST_F(DropDownFixture, OptionsCanBePictures) {
  auto dropDown = Show(R"(<dropdown size="400 100"><image name="captionPicture"/>
      <shape name="list" size="400 400"><button name="row" component="DropDownRow"/></shape>
      <list field="options"><item picture="icons/tick"/></list></dropdown>)")
                      ->Get<DropDown>();
  const SceneObject& captionPicture = *dropDown->object->Find("captionPicture");
  EXPECT_FALSE(captionPicture.IsActive()) << "nothing has been chosen";
  dropDown->Choose(0);
  EXPECT_TRUE(captionPicture.IsActive());
}

TEST_F(DropDownFixture, OptionsCanBeFormulas) {
  auto dropDown = Show(R"(<dropdown size="400 100"><formula name="caption"/>
      <shape name="list" size="400 400"><button name="row" component="DropDownRow"><formula name="label"/></button>
        </shape>
      </dropdown>)")
                      ->Get<DropDown>();
  dropDown->SetOptions({{"1"}, {"\\frac{1}{2}"}});
  dropDown->Open();
  EXPECT_EQ(dropDown->OpenedList()->Find("row1/label")->Get<FormulaText>()->GetText(), "\\frac{1}{2}");
  dropDown->Choose(1);
  EXPECT_EQ(dropDown->object->Find("caption")->Get<FormulaText>()->GetText(), "\\frac{1}{2}");
}
