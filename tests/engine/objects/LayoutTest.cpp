#include <gtest/gtest.h>

#include "engine/objects/Component.h"
#include "engine/objects/Event.h"
#include "engine/objects/Layouts.h"
#include "engine/objects/Stage.h"

namespace {
enum class LayoutMood { Calm, Happy };
struct LayoutStep {
  std::string title;
  int stars = 1;
  RECORD(title, stars)
};

class LayoutButton : public Component {
 public:
  Event<> onClick;
  OptionalRef<SceneObject> icon;
  FIELDS(onClick, icon)
};
COMPONENT(LayoutButton)
ELEMENT(testbutton, "LayoutButton")

class LayoutDialog : public Component {
 public:
  Ref<SceneObject> title;
  Ref<LayoutButton> ok;
  OptionalRef<SceneObject> icon;
  std::vector<Ref<SceneObject>> stars;
  LayoutMood mood = LayoutMood::Calm;
  std::vector<LayoutStep> steps;
  std::string calls;  // such as "Say(hello) Count(4) "
  void Say(std::string text) { calls += "Say(" + text + ") "; }
  void Count(int number) { calls += "Count(" + std::to_string(number) + ") "; }
  void Close(bool gently = true) { calls += gently ? "Close(yes) " : "Close(no) "; }
  void Point(Ref<SceneObject> at) { calls += "Point(" + at->name + ") "; }
  FIELDS(title, ok, icon, stars, mood, steps)
  ACTIONS(Say, Count, Close, Point)
};
COMPONENT(LayoutDialog)

class LayoutBiggerDialog : public LayoutDialog {
 public:
  Ref<SceneObject> extra;
  FIELDS(extra)
};
COMPONENT(LayoutBiggerDialog)

class LayoutBiggestDialog : public LayoutBiggerDialog {
 public:
  Ref<SceneObject> more;
  FIELDS(more)
};
COMPONENT(LayoutBiggestDialog)

class LayoutStars : public Component {
 public:
  std::vector<Ref<SceneObject>> stars;
  FIELDS(stars)
};
COMPONENT(LayoutStars)

std::map<std::string, std::string> layoutTexts;

struct LayoutFixture : testing::Test {
  void SetUp() override {
    layoutTexts = {{"Button", R"(<testbutton><object name="icon"/></testbutton>)"},
                   {"Dialog", R"(<object component="LayoutDialog" mood="Happy" stars="row/*">
                       <list field="steps"><item title="One"/><item title="Two" stars="3"/></list>
                       <object name="title" anchor="top left" at="8 -8" size="20 10"/>
                       <use template="Button" name="ok"
                         click="Say(hello ); Count(4); Close; Close(no); Point(self); title.Hide"/>
                       <object name="row"><repeat count="3"><object name="star{i}"/></repeat></object>
                     </object>)"}};
    Layouts::SetSource([](const std::string& name) -> std::optional<std::string> {
      auto text = layoutTexts.find(name);
      return text == layoutTexts.end() ? std::nullopt : std::optional(text->second);
    });
  }
  void TearDown() override { Stage::Clear(); }

  std::string ErrorOf(const std::string& text) {
    layoutTexts["Wrong"] = text;
    Layouts::ClearCache();
    try {
      Layouts::Build("Wrong");
    } catch (const LayoutError& error) {
      return error.what();
    }
    return "no error";
  }
};
}  // namespace

TEST_F(LayoutFixture, FillsFields) {
  auto dialog = Instantiate<LayoutDialog>({"Dialog"}, &Stage::Scene());
  EXPECT_EQ(dialog->mood, LayoutMood::Happy);
  EXPECT_EQ(dialog->stars.size(), 3u);
  EXPECT_EQ(dialog->stars[2]->name, "star2");
  EXPECT_EQ(dialog->steps.at(1).stars, 3);
  EXPECT_FALSE(dialog->icon);  // the icon inside the button belongs to the button
  EXPECT_TRUE(dialog->ok->icon);

  layoutTexts["NoStars"] = R"(<use template="Dialog"><object name="box" component="LayoutStars" stars="*"/></use>)";
  EXPECT_TRUE(Instantiate({"NoStars"}, &Stage::Scene())->GetInSubtree<LayoutStars>()->stars.empty())
      << "an object without children doesn't get its siblings instead";
}

TEST_F(LayoutFixture, ClickCallsTheActionsFromTheLayout) {
  auto dialog = Instantiate<LayoutDialog>({"Dialog"}, &Stage::Scene());
  dialog->ok->onClick.Call();
  EXPECT_EQ(dialog->calls, "Say(hello ) Count(4) Close(yes) Close(no) Point(ok) ") << "spaces in a text are kept";
  EXPECT_FALSE(dialog->title->ActiveSelf()) << "title.Hide";
}

TEST_F(LayoutFixture, UseElementCanReplaceTheComponentChangePartsAndAddChildren) {
  layoutTexts["Bigger"] = R"(<object><use template="Dialog" name="d" component="LayoutBiggerDialog">
      <part path="title" size="70 10"><object name="extra"/></part></use></object>)";
  auto bigger = Instantiate({"Bigger"}, &Stage::Scene())->GetInSubtree<LayoutBiggerDialog>();
  ASSERT_TRUE(bigger);
  EXPECT_EQ(bigger->extra->Parent()->Width(), 70) << "the new object is in the title, whose size has changed";
  EXPECT_EQ(bigger->object->GetAll<LayoutDialog>().size(), 1u)
      << "LayoutBiggerDialog is derived from the template's LayoutDialog, which must be gone";
  bigger->ok->onClick.Call();
  EXPECT_NE(bigger->calls, "") << "the template's button calls the new component";
}

TEST_F(LayoutFixture, TemplateCanExtendAnotherTemplate) {
  layoutTexts["Bigger"] = R"(<use template="Dialog" component="LayoutBiggerDialog"><object name="extra"/></use>)";
  layoutTexts["Biggest"] = R"(<use template="Bigger" component="LayoutBiggestDialog"><object name="more"/></use>)";
  const Ref<SceneObject> dialog = Instantiate({"Biggest"}, &Stage::Scene());
  const auto biggest = dialog->Get<LayoutBiggestDialog>();
  ASSERT_TRUE(biggest);
  EXPECT_EQ(biggest->extra->name, "extra") << "from Bigger.xml";
  EXPECT_EQ(biggest->more->name, "more") << "from Biggest.xml";
  EXPECT_EQ(dialog->GetAll<LayoutDialog>().size(), 1u)
      << "LayoutBiggestDialog is derived from the other two files' components, which must be gone";
}

TEST_F(LayoutFixture, ComponentIsOnlyAddedOnceIfTheTemplateNamesItToo) {
  layoutTexts["Bigger"] = R"(<use template="Dialog" component="LayoutBiggerDialog"><object name="extra"/></use>)";
  layoutTexts["Same"] = R"(<use template="Bigger" component="LayoutBiggerDialog"/>)";
  const Ref<SceneObject> dialog = Instantiate({"Same"}, &Stage::Scene());
  EXPECT_EQ(dialog->GetAll<LayoutDialog>().size(), 1u);
}

TEST_F(LayoutFixture, MistakesAreReportedWithFileAndLine) {
  struct {
    const char *text, *error;
  } cases[] = {
      {"<object>\n<object sise=\"3\"/></object>", "Wrong.xml:2: unknown attribute sise"},
      {"<object size=\"3 x\"/>", "Wrong.xml:1: size: 'x' is not a number"},
      {"<object><objekt/></object>", "Wrong.xml:1: there is no element called objekt"},
      {"<object component=\"LayoutDialog\"/>", "Wrong.xml:1: LayoutDialog needs an object called title"},
      {"<object component=\"LayoutBiggerDialog\"/>", "Wrong.xml:1: LayoutBiggerDialog needs an object called extra"},
      {"<testbutton>\n<object name=\"icon\"/><object name=\"icon\"/></testbutton>",
       "Wrong.xml:1: two objects are called icon, so give a path"},
      {"<object>\n\n<testbutton click=\"Clos\"/></object>",
       "Wrong.xml:3: no component here or in a parent has the action Clos"},
      {"<object name=\"a\" name=\"b\"/>", "Wrong.xml:1: name is given twice"},
      {"<object>&nbsp;</object>", "Wrong.xml:1: & must be written &amp;"},
      {"<object>text</object>", "Wrong.xml:1: text is only allowed in attributes"},
      {"<object><use template=\"Wrong\"/></object>", "Wrong.xml:1: the template uses itself"},
      {"<object><use template=\"None\"/></object>", "Wrong.xml:1: there is no layout file None.xml"},
      {"<use template=\"Dialog\" sise=\"3\"/>", "Wrong.xml:1: unknown attribute sise"},
      {"<object>\n<image color=\"puce\"/></object>", "Wrong.xml:2: color: 'puce' is not a known colour"},
      {"<object component=\"LayoutDialog\" mood=\"Sad\"/>",
       "Wrong.xml:1: mood: 'Sad' is not one of the possible values"},
  };
  for (auto& wrong : cases) EXPECT_EQ(ErrorOf(wrong.text), wrong.error);
}
