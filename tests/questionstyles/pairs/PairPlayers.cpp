#include "core/Util.h"
#include "engine/text/Text.h"
#include "engine/text/formulas/FormulaText.h"
#include "engine/values/Chars.h"
#include "questionstyles/StylePlayer.h"
#include "ui/buttons/CTAButton.h"

namespace {

class PairPlayer : public StylePlayer {
 protected:
  virtual void Begin() {}
  virtual void Join(const std::string& first, const std::string& second) = 0;
  virtual void Finish() {}

  Ref<SceneObject> Showing(const std::string& group, const std::string& content) const {
    for (const Ref<SceneObject>& item : Shown(group)->Children()) {
      for (const Ref<Image>& image : item->GetAllInSubtree<Image>())
        if ("#" + image->GetPicture().name == content) return item;
      for (const Ref<TextGraphic>& label : item->GetAllInSubtree<TextGraphic>())
        if (label->GetText() == content || label->GetText() == Util::ParseForFormulaText(content)) return item;
    }
    throw std::runtime_error("the player sees no " + content);
  }

 private:
  void AnswerRight() override { JoinAll(0); }
  bool AnswerWrong() override {
    if (Fields().size() < 2) return false;
    JoinAll(1);
    return true;
  }

  std::vector<std::string> Fields() const {
    std::vector<std::string> fields = {row.a, row.b, row.c, row.d};
    std::erase_if(fields, [](const std::string& field) { return field.find_first_not_of("| ") == field.npos; });
    return fields;
  }
  void JoinAll(size_t offBy) {
    Begin();
    const std::vector<std::string> fields = Fields();
    for (size_t i = 0; i < fields.size(); ++i) {
      const std::string& other = fields[(i + offBy) % fields.size()];
      hand->Settle();
      Join(Chars::Trim(fields[i].substr(0, fields[i].find('|'))), Chars::Trim(other.substr(other.rfind('|') + 1)));
    }
    Finish();
  }
};

// After a mistake, each tile that's moved pushes another one out, so the answer is only marked after the last move.
class JoiningPlayer : public PairPlayer {
  void Join(const std::string& first, const std::string& second) override {
    hand->Drag(Showing("tileGroup", first), {*Showing("spaceGroup", second), {}});
  }
};
STYLE_PLAYER(JoiningPlayer, "joining")

class SentencePlayer : public PairPlayer {
  void Join(const std::string& first, const std::string& second) override {
    hand->Drag(Showing("leftItems", first), Showing("rightItems", second));
  }
  void Finish() override {
    hand->Settle();
    PressDone();
  }
};
STYLE_PLAYER(SentencePlayer, "joiningsentence")

class LinkingPlayer : public PairPlayer {
  void Begin() override {
    if (Shown("resetButton")->Get<CTAButton>()->Interactable()) Press("resetButton");
  }
  void Join(const std::string& first, const std::string& second) override {
    hand->Drag(Showing("topGroup", first)->Find("Socket"), Showing("bottomGroup", second)->Find("Socket"));
  }
};
STYLE_PLAYER(LinkingPlayer, "linking")

}  // namespace
