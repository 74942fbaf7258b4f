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

  const size_t count = std::min(characters.size(), paragraph->Layout().Characters().size());
  for (size_t i = 0; i < count; ++i) AddHighlightArea(i, characters[i]);
  UpdateDoneButton();
}

// Returns the characters without the braces and brackets, and without blanks at the start and the end.
std::vector<QSHighlight::Character> QSHighlight::ParseParagraph(const std::string& marked) {
  std::vector<Character> characters;
  bool isInBraces = false, isInBrackets = false;
  for (char32_t code : Chars::ToCodePoints(Chars::ReplaceAll(marked, "\\n", "\n"))) {
    if (code == '{' || code == '}') {
      isInBraces = code == '{';
    } else if (code == '[' || code == ']') {
      isInBrackets = code == '[';
    } else if (Chars::IsBlank(code)) {
      const bool isAtStart = characters.empty();
      if (!isAtStart && code != '\r') characters.push_back({code, Target::Either});  // blanks never count as mistakes
    } else {
      Target target = Target::Plain;
      if (isInBrackets) target = Target::Either;
      if (isInBraces) target = Target::Highlighted;
      characters.push_back({code, target});
    }
  }

  while (!characters.empty() && Chars::IsBlank(characters.back().code)) characters.pop_back();
  return characters;
}

void QSHighlight::AddHighlightArea(size_t characterIndex, const Character& character) {
  const TextLayout& layout = paragraph->Layout();
  const std::vector<TextCharacter>& shown = layout.Characters();
  const TextCharacter& current = shown[characterIndex];
  const TextCharacter* next = characterIndex + 1 < shown.size() ? &shown[characterIndex + 1] : nullptr;
  const bool endsLine = !next || next->line != current.line;
  const bool isInvisible = character.code == '\n' || (character.code == ' ' && endsLine);
  if (isInvisible) return;

  // The area reaches to the next character, so that there are no gaps.
  float width = current.box.width;
  if (!endsLine) width = std::max(next->box.Left() - current.box.Left(), 1.f);
  const float lineHeight = layout.Lines().at(current.line).height;
  const Vec2 centre(current.box.Left() + width / 2, current.box.Centre().y);

  const Ref<SceneObject> space = Duplicate(*spaceTemplate, highlights.Get());
  space->name = Chars::FromCodePoint(character.code);
  space->SetSize({width, lineHeight});
  space->SetLocalPosition(centre);
  const Ref<SceneObject> mark = space->Child(0);
  mark->SetSize({std::max(layout.Size() * 0.45f, width + 1), layout.Size() * 1.25f});  // no thin gaps between marks

  const int index = int(spaces.size());
  spaces.push_back({mark, character.target});
  ListenToSpace(*space, index);
}

void QSHighlight::ListenToSpace(SceneObject& space, int index) {
  ListenToPointer(space, PointerKind::Down, this, [this, index](const PointerEvent&) { Paint(index); });
  ListenToPointer(space, PointerKind::Up, this, [this](const PointerEvent&) { stroke.reset(); });
  ListenToPointer(space, PointerKind::Enter, this, [this, index](const PointerEvent&) {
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
  if (!stroke) {
    const bool wasMarked = spaces[space].mark->ActiveSelf();
    stroke = Stroke{.paints = !wasMarked, .lastSpace = space};
  }

  const int first = std::min(stroke->lastSpace, space);
  const int last = std::max(stroke->lastSpace, space);
  const bool hasJumped = last - first > maxStep;
  if (!hasJumped) {
    for (int i = first; i <= last; ++i) spaces[i].mark->SetActive(stroke->paints);
  }
  stroke->lastSpace = space;
  UpdateDoneButton();
}

// If no text has to be highlighted, the child may leave everything as it is.
void QSHighlight::UpdateDoneButton() {
  const bool isAnyWanted = std::ranges::count(spaces, Target::Highlighted, &Space::target) > 0;
  const bool isAnyMarked = std::ranges::any_of(spaces, [](const Space& space) { return space.mark->ActiveSelf(); });
  doneButton->SetInteractable(isAnyMarked || !isAnyWanted);
}

void QSHighlight::CheckAnswer() {
  auto isMarkedCorrectly = [](const Space& space) {
    const bool isMarked = space.mark->ActiveSelf();
    const bool isWanted = space.target == Target::Highlighted;
    return space.target == Target::Either || isMarked == isWanted;
  };
  const bool isCorrect = std::ranges::all_of(spaces, isMarkedCorrectly);
  SubmitAndShakeIfWrong(*this, isCorrect, *object);
}

void QSHighlight::ResetHighlights() {
  for (const Space& space : spaces) space.mark->SetActive(false);
  UpdateDoneButton();
}
