#include <gtest/gtest.h>

#include "engine/objects/Component.h"
#include "engine/objects/Event.h"
#include "engine/objects/Stage.h"

namespace {
std::vector<std::string> lifeLog;

class LifeLogger : public Component {
 public:
  void Awake() override { Note("Awake"); }
  void OnEnable() override { Note("OnEnable"); }
  void Start() override { Note("Start"); }
  void Update() override { Note("Update"); }
  void OnDisable() override { Note("OnDisable"); }
  void OnDestroy() override { Note("OnDestroy"); }

 private:
  void Note(const char* what) { lifeLog.push_back(object->name + " " + what); }
};
COMPONENT(LifeLogger)

class LifePanel : public Component {
 public:
  std::string caption;
  Event<> onPress;
  Ref<LifePanel> partner;
  std::vector<Ref<SceneObject>> parts;
  int presses = 0;
  void Press() { ++presses; }
  FIELDS(caption, onPress, partner, parts)
  ACTIONS(Press)
};
COMPONENT(LifePanel)

class LifeDerivedPanel : public LifePanel {
 public:
  int extra = 0;
  FIELDS(extra)
};
COMPONENT(LifeDerivedPanel)

std::vector<std::string> TakeLog() { return std::exchange(lifeLog, {}); }
}  // namespace

TEST(ObjectLifecycle, LifeCycleCallsComeInOrderAndWaitForHiddenObjects) {
  auto parent = SceneObject::Create("parent");
  parent->Add<LifeLogger>();
  auto child = SceneObject::Create("child", parent.Get());
  child->Add<LifeLogger>();
  child->SetActive(false);
  EXPECT_TRUE(TakeLog().empty());

  parent->SetParent(&Stage::Scene());
  EXPECT_EQ(TakeLog(), (std::vector<std::string>{"parent Awake", "child Awake", "parent OnEnable"}));
  Stage::StartNewComponents();
  Stage::Update();
  EXPECT_EQ(TakeLog(), (std::vector<std::string>{"parent Start", "parent Update"}));

  child->SetActive(true);
  Stage::StartNewComponents();
  Stage::Update();
  EXPECT_EQ(TakeLog(), (std::vector<std::string>{"child OnEnable", "child Start", "parent Update", "child Update"}));

  Ref<LifeLogger> logger = child->Get<LifeLogger>();
  Destroy(parent);
  EXPECT_EQ(TakeLog(),
            (std::vector<std::string>{"parent OnDisable", "child OnDisable", "parent OnDestroy", "child OnDestroy"}));
  EXPECT_FALSE(logger);
  EXPECT_THROW(logger->SetEnabled(false), EmptyRefError);
  Stage::FreeDestroyedObjects();
  EXPECT_FALSE(logger);
}

TEST(ObjectLifecycle, CopyRefersToItsOwnPartsAndOnlyKeepsActionsFromLayouts) {
  const auto original = SceneObject::Create("original", &Stage::Scene());
  const auto panel = original->Add<LifeDerivedPanel>();
  const auto part = SceneObject::Create("part", original.Get());
  const auto outside = SceneObject::Create("outside", &Stage::Scene())->Add<LifePanel>();
  panel->caption = "changed";
  panel->parts = {part};
  panel->partner = outside;
  // Bind is for actions from a layout file, and Add for listeners in code.
  panel->onPress.Bind({.component = panel, .operation = FindAction(panel->Class(), "Press")});
  int callsOfListener = 0;
  panel->onPress.Add(panel.Get(), [&] { ++callsOfListener; });

  auto copy = Duplicate(Duplicate(panel));  // a copy can also be copied
  Destroy(original);
  Stage::FreeDestroyedObjects();

  copy->onPress.Call();
  EXPECT_EQ(copy->presses, 1);
  EXPECT_EQ(callsOfListener, 0);
  EXPECT_EQ(copy->caption, "changed");
  ASSERT_TRUE(copy->parts.at(0));
  EXPECT_EQ(copy->parts[0]->Parent(), copy->object.Get());
  EXPECT_EQ(copy->partner, outside);
  Stage::Clear();
}

TEST(ObjectLifecycle, ComponentInheritsTheFieldsOfItsBaseClass) {
  const auto panel = SceneObject::Create("panel", &Stage::Scene())->Add<LifeDerivedPanel>();
  EXPECT_TRUE(FindField(panel->Class(), "caption"));
  Stage::Clear();
}
