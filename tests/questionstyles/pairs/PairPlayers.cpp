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

  // Returns the item in the group that shows this text or picture.
  Ref<SceneObject> Showing(const std::string& group, const std::string& content) const {
    for (const Ref<SceneObject>& item : Shown(group)->Children()) {
      if (Shows(*item, content)) return item;
    }
    throw std::runtime_error("the player sees no " + content);
  }

 private:
  using Pair = std::pair<std::string, std::string>;

  void AnswerRight() override { JoinAll(Pairs()); }
  // Joins each item to its neighbour's partner.
  bool AnswerWrong() override {
    const std::vector<Pair> pairs = Pairs();
    if (pairs.size() < 2) return false;
    std::vector<Pair> wrongPairs = pairs;
    for (size_t i = 0; i < pairs.size(); ++i) wrongPairs[i].second = pairs[(i + 1) % pairs.size()].second;
    JoinAll(wrongPairs);
    return true;
  }

  static bool Shows(const SceneObject& item, const std::string& content) {
    for (const Ref<Image>& image : item.GetAllInSubtree<Image>()) {
      if ("#" + image->GetPicture().name == content) return true;
    }
    for (const Ref<TextGraphic>& label : item.GetAllInSubtree<TextGraphic>()) {
      const std::string text = label->GetText();
      if (text == content || text == Util::ParseForFormulaText(content)) return true;
    }
    return false;
  }

  // Each field of the row has a pair, such as "cat|kitten".
  std::vector<Pair> Pairs() const {
    std::vector<Pair> pairs;
    for (const std::string& field : {row.a, row.b, row.c, row.d}) {
      const bool isBlank = field.find_first_not_of("| ") == field.npos;
      if (isBlank) continue;
      pairs.emplace_back(Chars::Trim(field.substr(0, field.find('|'))),
                         Chars::Trim(field.substr(field.rfind('|') + 1)));
    }
    return pairs;
  }
  void JoinAll(const std::vector<Pair>& pairs) {
    Begin();
    for (const auto& [first, second] : pairs) {
      hand->Settle();
      Join(first, second);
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
    const bool hasLines = Shown("resetButton")->Get<CTAButton>()->Interactable();
    if (hasLines) Press("resetButton");
  }
  void Join(const std::string& first, const std::string& second) override {
    hand->Drag(Showing("topGroup", first)->Find("Socket"), Showing("bottomGroup", second)->Find("Socket"));
  }
};
STYLE_PLAYER(LinkingPlayer, "linking")

}  // namespace
