#include "questionstyles/strokes/QSHighlight.h"

#include <stdexcept>

#include "engine/ui/Layout.h"
#include "engine/values/Chars.h"
#include "questionstyles/parts/AnswerBox.h"

QUESTION_STYLE(QSHighlight, {"highlight", ProductTheme})

void QSHighlight::LoadQuestion(const Question& question) {
  const std::vector<Character> characters = ParseParagraph(question.a);
  if (characters.empty()) throw std::invalid_argument("there is no text to highlight");
  std::u32string text;
  for (const Character& character : characters) text += character.code;
  paragraph->SetText(Chars::FromCodePoints(text));
  LayoutNow(*object);
  for (size_t i = 0; i < std::min(characters.size(), paragraph->Layout().Characters().size()); ++i)
    AddHighlightArea(i, characters[i]);
  UpdateDoneButton();
}

std::vector<QSHighlight::Character> QSHighlight::ParseParagraph(const std::string& marked) {
  std::vector<Character> characters;
  bool curly = false, square = false;
  for (char32_t code : Chars::ToCodePoints(Chars::ReplaceAll(marked, "\\n", "\n"))) {
    if (code == '{' || code == '}') curly = code == '{';
    else if (code == '[' || code == ']') square = code == '[';
    else if (Chars::IsBlank(code)) {
      if (!characters.empty() && code != '\r') characters.push_back({code, Target::Either});
    } else characters.push_back({code, curly ? Target::Highlighted : square ? Target::Either : Target::Plain});
  }
  while (!characters.empty() && Chars::IsBlank(characters.back().code)) characters.pop_back();
  return characters;
}

void QSHighlight::AddHighlightArea(size_t characterIndex, const Character& character) {
  const TextLayout& layout = paragraph->Layout();
  const std::vector<TextCharacter>& boxes = layout.Characters();
  const bool endsLine =
      characterIndex + 1 == boxes.size() || boxes[characterIndex + 1].line != boxes[characterIndex].line;
  if (character.code == '\n' || (character.code == ' ' && endsLine)) return;

  const Rect& box = boxes[characterIndex].box;
  const float width = endsLine ? box.width : std::max(boxes[characterIndex + 1].box.Left() - box.Left(), 1.f);
  Ref<SceneObject> space = Duplicate(*spaceTemplate, highlights.Get());
  space->name = Chars::FromCodePoint(character.code);
  space->SetSize({width, layout.Lines().at(boxes[characterIndex].line).height});
  space->SetLocalPosition({box.Left() + width / 2, box.Centre().y});
  Ref<SceneObject> mark = space->Child(0);
  mark->SetSize({std::max(layout.Size() * 0.45f, width + 1), layout.Size() * 1.25f});  // no thin gaps between marks

  const int index = int(spaces.size());
  spaces.push_back({mark, character.target});
  ListenToPointer(*space, PointerKind::Down, this, [this, index](const PointerEvent&) { Paint(index); });
  ListenToPointer(*space, PointerKind::Up, this, [this](const PointerEvent&) { stroke.reset(); });
  ListenToPointer(*space, PointerKind::Enter, this, [this, index](const PointerEvent&) {
    if (Input::IsFingerDown()) Paint(index);
  });
}

// Ends a stroke when the finger lifts. If the stroke started outside the letters, none of them gets its
// PointerKind::Up.
void QSHighlight::Update() {
  if (!Input::IsFingerDown()) stroke.reset();
}

// If the finger jumps, such as to another line, the characters in between don't change.
void QSHighlight::Paint(int space) {
  constexpr int maxStep = 2;
  if (!stroke) stroke = Stroke{!spaces[space].mark->ActiveSelf(), space};
  const int from = std::min(stroke->lastSpace, space), to = std::max(stroke->lastSpace, space);
  if (to - from <= maxStep)
    for (int i = from; i <= to; ++i) spaces[i].mark->SetActive(stroke->paints);
  stroke->lastSpace = space;
  UpdateDoneButton();
}

void QSHighlight::UpdateDoneButton() {
  const bool isAnyWanted = std::ranges::count(spaces, Target::Highlighted, &Space::target) > 0;
  const bool isAnyMarked = std::ranges::any_of(spaces, [](const Space& space) { return space.mark->ActiveSelf(); });
  doneButton->SetInteractable(isAnyMarked || !isAnyWanted);
}

void QSHighlight::CheckAnswer() {
  const bool isCorrect = std::ranges::all_of(spaces, [](const Space& space) {
    return space.target == Target::Either || space.mark->ActiveSelf() == (space.target == Target::Highlighted);
  });
  SubmitAndShakeIfWrong(*this, isCorrect, *object);
}

void QSHighlight::ResetHighlights() {
  for (const Space& space : spaces) space.mark->SetActive(false);
  UpdateDoneButton();
}
