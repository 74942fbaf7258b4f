#include <gtest/gtest.h>

#include "engine/objects/Layouts.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Groups.h"
#include "engine/values/Chars.h"

namespace {
constexpr int letterWidth = 10, lineHeight = 20;

// A text whose lines can break after any letter.
class GroupsLabel : public Component, public HasPreferredSize {
 public:
  std::string text;
  int measurements = 0;
  Vec2 PreferredSize() override {
    ++measurements;
    const int lettersPerLine = std::max(1, int(object->Width() / letterWidth));
    const int lines = (int(text.size()) + lettersPerLine - 1) / lettersPerLine;
    return {float(int(text.size()) * letterWidth), float(lines * lineHeight)};
  }
  FIELDS(text)
};
COMPONENT(GroupsLabel)
ELEMENT(testlabel, "GroupsLabel")

struct GroupsFixture : testing::Test {
  std::string file;
  void SetUp() override {
    Layouts::SetSource([this](const std::string& name) { return name == "Test" ? std::optional(file) : std::nullopt; });
  }
  void TearDown() override { Stage::Clear(); }

  Ref<SceneObject> Make(const std::string& text) {
    file = text;
    Layouts::ClearCache();
    return Instantiate({"Test"}, &Stage::Scene());
  }
  // Returns "left top width height" of an object, relative to its parent's top left corner.
  static std::string BoxOf(const SceneObject& object) {
    const Rect rect = object.LocalRect();
    const Rect parentRect = object.Parent()->LocalRect();
    const Vec2 corner = object.LocalPosition() + Vec2(rect.Left(), rect.Top());
    const Vec2 offset = corner - Vec2(parentRect.Left(), parentRect.Top());
    auto text = [](float value) { return std::to_string(int(std::lround(value))); };
    return text(offset.x) + " " + text(-offset.y) + " " + text(rect.width) + " " + text(rect.height);
  }
  static std::string BoxesIn(const SceneObject& parent) {
    std::vector<std::string> boxes;
    for (auto& child : parent.Children()) boxes.push_back(BoxOf(*child));
    return Chars::Join(boxes, ", ");
  }
};
}  // namespace

// Each box is "left top width height". In a testlabel, letters are 10 wide and lines 20 high. Objects without a size
// are 100 × 100 if the group doesn't change that.
TEST_F(GroupsFixture, ChildrenGetTheRightPositionsAndSizes) {
  struct {
    const char *what, *text, *boxes;
  } cases[] = {
      {"own sizes are kept, from the left, halfway up",
       R"(<row size="400 100" gap="10" margin="20 0 0 0"><object size="50 40"/><object size="60 100"/></row>)",
       "20 30 50 40, 80 0 60 100"},
      {"a column runs down, and centres",
       R"(<column size="100 400" gap="5"><object size="50 40"/><object size="80 10"/></column>)",
       "25 0 50 40, 10 45 80 10"},
      {"a group without a height is as high as its content",
       R"(<column size="100 400" align="top left"><column size="80 0">
         <object size="50 40"/><object size="50 30"/></column><object size="60 10"/></column>)",
       "0 0 80 70, 0 70 60 10"},
      {"aligned",
       R"(<column size="100 400" align="bottom right"><object size="50 40"/><object size="80 10"/></column>)",
       "50 350 50 40, 20 390 80 10"},
      {"texts take their natural size and wrap in what there is",
       R"(<column size="100 400" align="top left"><testlabel text="Hello"/><testlabel text="A longer text"/></column>)",
       "0 0 50 20, 0 20 100 40"},
      {"wide fills what the others leave",
       R"(<row size="300 50" gap="10"><object size="50 50"/><object anchor="wide" size="0 20"/><object size="40 50"/>
           </row>)",
       "0 0 50 50, 60 15 190 20, 260 0 40 50"},
      {"room is shared by flexibility",
       R"(<row size="400 50"><object flexibleWidth="1"/><object flexibleWidth="3"/></row>)",
       "0 25 100 0, 100 25 300 0"},
      {"with little room all shrink alike towards their minimum",
       R"(<row size="150 50"><object preferredWidth="100" preferredHeight="50"/>
           <object minimumWidth="50" preferredWidth="150" preferredHeight="50"/></row>)",
       "0 0 50 50, 50 0 100 50"},
      {"expanding moves what has a size of its own apart",
       R"(<row size="400 50" expand="Wide" align="centre"><object size="100 50"/><object size="100 50"/></row>)",
       "50 0 100 50, 250 0 100 50"},
      {"hidden and ignored children take up no room; the hidden one stays in the middle",
       R"(<row size="400 50" align="top left"><object size="9 9" active="no"/>
           <object size="50 50" ignoreLayout="yes" anchor="top left" at="7 -7"/><object size="60 50"/></row>)",
       "196 21 9 9, 7 7 50 50, 0 0 60 50"},
      {"sizes left alone",
       R"(<row size="400 100" keepSizes="yes"><testlabel text="Hello"/><object size="50 20"/></row>)",
       "0 0 100 100, 100 40 50 20"},
      {"grid with fixed columns",
       R"(<grid size="400 400" columns="2" cell="50 20" gap="10 5" margin="8"><repeat count="3"><object/></repeat>
           </grid>)",
       "8 8 50 20, 68 8 50 20, 8 33 50 20"},
      {"grid by column",
       R"(<grid size="400 400" columns="2" cell="50 20" byColumn="yes"><repeat count="3"><object/></repeat></grid>)",
       "0 0 50 20, 0 20 50 20, 50 0 50 20"},
      {"grid with fixed rows from the lower right",
       R"(<grid size="400 400" rows="2" cell="50 20" corner="BottomRight"><repeat count="3"><object/></repeat></grid>)",
       "50 20 50 20, 0 20 50 20, 50 0 50 20"},
      {"grid with as many columns as fit",
       R"(<grid size="115 90" cell="50 20" gap="10"><repeat count="3"><object/></repeat></grid>)",
       "0 0 50 20, 60 0 50 20, 0 30 50 20"},
      {"an empty grid", R"(<grid size="115 90" cell="0 0"/>)", ""},
  };
  for (auto [what, text, boxes] : cases) {
    const Ref<SceneObject> group = Make(text);
    LayoutNow(*group);
    EXPECT_EQ(BoxesIn(*group), boxes) << what;
    LayoutNow(*group);
    EXPECT_EQ(BoxesIn(*group), boxes) << what << ", again";
  }
}

// A card that is as wide as its dialog, and as high as its content: a message, and a row of two buttons.
struct GroupsInADialog : GroupsFixture {
  Ref<SceneObject> dialog, card, message, buttons;

  void SetUp() override {
    GroupsFixture::SetUp();
    dialog = Make(R"(<object size="200 600">
      <column name="card" anchor="top wide" margin="10" gap="10">
        <testlabel name="message" anchor="wide" text="Twenty letters long.."/>
        <row name="buttons" gap="10"><object size="50 30"/><object size="50 40"/></row>
      </column></object>)");
    LayoutNow(*dialog);
    card = dialog->Find("card");
    message = dialog->Find("card/message");
    buttons = dialog->Find("card/buttons");
  }
};

TEST_F(GroupsInADialog, CardIsAsHighAsItsContent) {
  EXPECT_EQ(BoxOf(*message), "10 10 180 40") << "18 letters fit in a line, so there are two lines";
  EXPECT_EQ(BoxOf(*buttons), "45 60 110 40");
  EXPECT_EQ(BoxOf(*card), "0 0 200 110") << "10 + 40 + 10 + 40 + 10: margins, message, gap and buttons";
}

TEST_F(GroupsInADialog, NarrowerDialogMakesTheCardHigher) {
  dialog->SetWidth(100);  // only changes the dialog itself, but everything in it must adapt
  RunLayouts();
  EXPECT_EQ(BoxOf(*message), "10 10 80 60") << "8 letters fit in a line, so there are three lines";
  EXPECT_EQ(BoxOf(*card), "0 0 100 130") << "10 + 60 + 10 + 40 + 10";
}

TEST_F(GroupsInADialog, LayoutNowOnTheMessageAlsoUpdatesTheCard) {
  message->Get<GroupsLabel>()->text = "Short";
  LayoutNow(*message);
  EXPECT_EQ(BoxOf(*card), "0 0 200 90") << "10 + 20 + 10 + 40 + 10";
}

TEST_F(GroupsInADialog, HiddenAndDestroyedPartsLeaveNoRoomAndNoGap) {
  buttons->SetActive(false);
  LayoutNow(*card);
  EXPECT_EQ(card->Height(), 10 + 40 + 10) << "only the message, without a gap";
  Destroy(message);
  LayoutNow(*card);
  EXPECT_EQ(card->Height(), 10 + 10) << "only the margins";
}

TEST_F(GroupsFixture, FittersFollowTheContentOrAnAspectRatio) {
  auto root = Make(R"(<object size="400 300">
      <testlabel name="label" size="50 10" text="Ten letter" fitHeight="Preferred"/>
      <object name="heightFollows" size="100 1" aspect="2"/>
      <object name="widthFollows" anchor="high" size="7 -100" aspect="0.5" aspectFit="WidthFollows"/>
      <object name="inside" aspect="1" aspectFit="Inside"/>
      <object name="around" aspect="1" aspectFit="Around"/>
      <column name="list" anchor="left" align="top left"><object size="60 10" flexibleHeight="1"/>
        <object name="square" anchor="wide" aspect="1"/></column></object>)");
  LayoutNow(*root);
  auto boxOf = [&](const char* name) { return BoxOf(*root->Find(name)); };
  EXPECT_EQ(boxOf("label"), "175 130 50 40") << "two lines of five letters";
  EXPECT_EQ(boxOf("heightFollows"), "150 125 100 50");
  EXPECT_EQ(boxOf("widthFollows"), "150 50 100 200")
      << "its height is 100 less than its parent's, and its width half of that";
  EXPECT_EQ(boxOf("inside"), "50 0 300 300") << "the largest square in the parent";
  EXPECT_EQ(boxOf("around"), "0 -50 400 400") << "the smallest square around the parent";
  EXPECT_EQ(boxOf("list"), "0 115 60 70") << "an object of 60 × 10, and a square of the same width";

  root->SetSize({200, 300});
  RunLayouts();
  EXPECT_EQ(boxOf("inside"), "0 50 200 200");
}

TEST_F(GroupsFixture, DisabledFitterLeavesTheSizeAlone) {
  auto root = Make(R"(<object size="200 300"><object name="inside" aspect="1" aspectFit="Inside"/></object>)");
  LayoutNow(*root);
  root->Find("inside")->Get<AspectFitter>()->SetEnabled(false);
  root->SetSize({400, 300});
  RunLayouts();
  EXPECT_EQ(root->Find("inside")->Width(), 200);
}

TEST_F(GroupsFixture, OnlyChangedGroupsAreLaidOut) {
  auto root = Make(R"(<object size="400 300"><column name="a"><testlabel name="text" text="One"/></column>
      <column name="b"><testlabel name="text" text="Two"/></column></object>)");
  RunLayouts();
  EXPECT_FALSE(Stage::Scene().needsLayout);  // the layout's own changes don't request another layout
  const auto a = root->Find("a/text")->Get<GroupsLabel>();
  const auto b = root->Find("b/text")->Get<GroupsLabel>();
  a->measurements = 0;
  b->measurements = 0;
  RunLayouts();
  EXPECT_EQ(a->measurements, 0);

  a->text = "Longer";
  a->object->RequestLayout();
  RunLayouts();
  EXPECT_GT(a->measurements, 0);
  EXPECT_EQ(b->measurements, 0);
  EXPECT_EQ(root->Find("a")->Width(), 6 * letterWidth);
}

TEST_F(GroupsFixture, ChangesBelowAHiddenObjectAreLaidOutWhenItIsShown) {
  auto root = Make(R"(<object><column name="list"><testlabel name="text" text="Before"/></column></object>)");
  RunLayouts();
  const auto text = root->Find("list/text")->Get<GroupsLabel>();
  root->SetActive(false);
  text->text = "Changed while hidden";
  text->object->RequestLayout();
  RunLayouts();
  EXPECT_EQ(root->Find("list")->Width(), 6 * letterWidth);
  root->SetActive(true);
  RunLayouts();
  EXPECT_EQ(root->Find("list")->Width(), 20 * letterWidth);
}

TEST_F(GroupsFixture, GapCanBeChanged) {
  auto root = Make(R"(<row size="400 50" gap="10"><object size="50 50"/><object size="50 50"/></row>)");
  RunLayouts();
  root->Get<Row>()->SetGap(30);
  RunLayouts();
  EXPECT_EQ(BoxesIn(*root), "0 0 50 50, 80 0 50 50");
}

TEST_F(GroupsFixture, DisabledGroupLeavesItsChildrenWhereTheyAre) {
  auto root = Make(R"(<row size="400 50" gap="30"><object size="50 50"/><object size="50 50"/></row>)");
  RunLayouts();
  auto row = root->Get<Row>();
  row->SetEnabled(false);
  root->Child(0)->SetActive(false);
  RunLayouts();
  EXPECT_EQ(BoxesIn(*root), "0 0 50 50, 80 0 50 50");

  row->SetEnabled(true);
  RunLayouts();
  EXPECT_EQ(BoxOf(*root->Child(1)), "0 0 50 50") << "it takes the place of the hidden child";
}

TEST_F(GroupsFixture, ShakingChildIsNotPulledBack) {
  auto root = Make(R"(<row size="400 50"><object size="50 50"/></row>)");
  RunLayouts();
  EXPECT_EQ(BoxOf(*root->Child(0)), "0 0 50 50");
  root->Child(0)->SetAnchoredPosition({5, 5});
  RunLayouts();
  EXPECT_NE(BoxOf(*root->Child(0)), "0 0 50 50");
}

TEST_F(GroupsFixture, ThreeHundredRowsFollowTheWidthOfTheirList) {
  auto list = Make(R"(<column anchor="top wide" gap="8"><repeat count="300"><row anchor="wide" margin="8" gap="8">
      <object size="40 40"/><testlabel anchor="wide" text="A text in a row"/><object size="80 40"/></row></repeat>
        </column>)");
  RunLayouts();
  const int rowHeight = 8 + 40 + 8, gap = 8;
  EXPECT_EQ(list->Height(), 300 * rowHeight + 299 * gap);

  list->SetWidth(1000);
  RunLayouts();
  const Ref<SceneObject> lastText = list->Child(299)->Child(1);
  EXPECT_EQ(BoxOf(*lastText), "56 18 848 20")
      << "it fills the width that the other two objects, gaps and margins leave";
}

TEST(Canvas, FollowsTheWindow) {
  struct {
    const char* what;
    Vec2 window, reference;
    CanvasFit fit;
    Vec2 canvas;
  } cases[] = {
      {"half as large", {960, 545}, {1920, 1090}, CanvasFit::ByHeight, {1920, 1090}},
      {"narrower, so the canvas is, too", {1440, 1080}, {1920, 1080}, CanvasFit::ByHeight, {1440, 1080}},
      {"narrower, so the canvas gets higher", {1440, 1080}, {1920, 1080}, CanvasFit::Whole, {1920, 1440}},
      {"wider, so the canvas is, too", {4000, 962}, {2000, 962}, CanvasFit::Whole, {4000, 962}},
  };
  for (auto& [what, window, reference, fit, canvas] : cases) {
    Canvas::SetWindowSize(window);
    Canvas::SetReferenceSize(reference, fit);
    EXPECT_EQ(Stage::Size(), canvas) << what;
  }
  Canvas::SetWindowSize({0, 0});
  EXPECT_EQ(Stage::Size(), Vec2(4000, 962)) << "a window without a size changes nothing";
  Canvas::SetReferenceSize({1920, 1090}, CanvasFit::ByHeight);
  Canvas::SetWindowSize({1920, 1090});
}
