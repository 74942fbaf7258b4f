#include "questionstyles/pairs/QSLinking.h"

#include "core/Util.h"
#include "core/colours/BrandColor.h"
#include "core/colours/Palette.h"
#include "core/helpers/SceneObjectExtensions.h"
#include "engine/ui/Layout.h"
#include "engine/values/Random.h"
#include "questionstyles/pairs/QuestionPairs.h"
#include "questionstyles/parts/AnswerBox.h"

COMPONENT(LinkLine)
QUESTION_STYLE(QSLinking, {"linking"})

void QSLinking::LoadQuestion(const Question& question) {
  const int colorIndex = Random::Whole(0, int(BrandColor::questionStyleBackgroundColours.size()));
  ExerciseManager()->background->SetColor(BrandColor::questionStyleBackgroundColours[colorIndex]);
  mainColour = BrandColor::questionStyleMainColours[colorIndex];
  for (const Ref<Graphic>& part : linkTemplate->object->GetAllInSubtree<Graphic>(true))
    part->SetColor(BrandColor::SetShade(mainColour, 0.3f));  // the colour itself would be too pale on this background

  const std::vector<pairs::Pair> partners = pairs::Read(question);
  for (int pair : pairs::ShuffledOrder(partners.size())) AddTile(0, partners[pair].first, partners[pair].first);
  for (const pairs::Pair& pair : partners) AddTile(1, pair.second, pair.first);
  if (partners.size() <= 3)  // without a fourth tile, there's room for wider ones, which keep sentences readable
    for (const auto& row : sockets)
      for (const Socket& end : row) end.outline->object->SetSize({456, end.outline->object->Height()});
  LayoutNow(*object);
  Util::SetFontSizeToSmallestInChildren(*topGroup);
  Util::SetFontSizeToSmallestInChildren(*bottomGroup);
  UpdateLinkColours();
}

void QSLinking::AddTile(int row, const std::string& content, const std::string& value) {
  Ref<SceneObject> tile =
      row == 0 ? Duplicate(*topTileTemplate, topGroup.Get()) : Duplicate(*bottomTileTemplate, bottomGroup.Get());
  LoadContent(*tile->Find("Content"), content);
  Ref<SceneObject> socket = tile->Find("Socket");
  socket->Find("circle")->Get<Graphic>()->SetColor(mainColour);

  const int index = int(sockets[row].size());
  sockets[row].push_back({socket, tile->Get<Graphic>(), value});
  // Listens on the whole tile, because many children pull at the word instead of the socket.
  ListenToPointer(*tile, PointerKind::Down, this,
                  [this, row, index](const PointerEvent&) { BeginLinkDrag(row, index); });
  ListenToPointer(*tile, PointerKind::Drag, this, [this](const PointerEvent& event) { DragLinkEnd(event.position); });
  ListenToPointer(*tile, PointerKind::Up, this, [this](const PointerEvent&) { Release(); });
}

Ref<LinkLine> QSLinking::LinkAt(int row, int socket) const {
  for (const Ref<LinkLine>& link : links)
    if (link->sockets[row] == socket) return link;
  return {};
}

// --- The finger

// If a line already ends in this socket, picks up that end. Otherwise, starts a new line.
void QSLinking::BeginLinkDrag(int row, int socket) {
  Release();  // ends a gesture that was interrupted
  wasDragged = false;
  held = LinkAt(row, socket);
  heldEnd = held ? row : 1 - row;
  originSocket = held ? socket : -1;
  if (!held) {
    held = Duplicate(*linkTemplate->object, lines.Get())->Get<LinkLine>();
    held->object->SetLocalPosition({});
    held->sockets[row] = socket;
    for (int end : {0, 1}) held->End(end).SetLocalPosition(SocketPosition(row, socket));
    links.push_back(held);
  }
  Tweens::StopTweensOf(held->End(heldEnd));
  held->sockets[heldEnd] = -1;
  held->line->SetKind(LineKind::Dashed);
  held->UpdateLine();
  UpdateLinkColours();
}

void QSLinking::DragLinkEnd(Vec2 finger) {
  if (!held) return;
  wasDragged = true;
  held->End(heldEnd).SetPosition(finger);
  held->UpdateLine();
  for (int i = 0; i < std::ssize(sockets[heldEnd]); ++i) {
    const float distance = Distance(held->End(heldEnd).LocalPosition(), SocketPosition(heldEnd, i));
    if (!LinkAt(heldEnd, i)) sockets[heldEnd][i].object->SetScale((60 - std::clamp(0.4f * distance, 25.f, 30.f)) / 30);
  }
}

int QSLinking::NearestSocketInRange(const LinkLine& link, int end) const {
  int nearest = -1;
  float shortest = 150;
  for (int i = 0; i < std::ssize(sockets[end]); ++i) {
    const float distance = Distance(link.End(end).LocalPosition(), SocketPosition(end, i));
    if (distance >= shortest) continue;
    shortest = distance;
    nearest = i;
  }
  return nearest;
}

void QSLinking::Release() {
  const Ref<LinkLine> link = std::exchange(held, {});
  if (!link) return;
  for (const Socket& socket : sockets[heldEnd]) Tweens::ScaleTo(*socket.object, 1, 0.25f);

  const int target = wasDragged ? NearestSocketInRange(*link, heldEnd) : -1;
  if (target < 0) {
    std::erase(links, link);  // frees its sockets straight away, although the line is still shrinking
    MoveLinkEnd(link, heldEnd, link->End(1 - heldEnd).LocalPosition()).Then(link.Get(), [link] {
      Destroy(link->object);
    });
  } else {
    if (const Ref<LinkLine> old = LinkAt(heldEnd, target)) {
      std::erase(links, old);
      Destroy(old->object);
    }
    link->sockets[heldEnd] = target;
    MoveLinkEnd(link, heldEnd, SocketPosition(heldEnd, target)).Then(link.Get(), [link] {
      link->line->SetKind(LineKind::Solid);
    });
  }
  UpdateLinkColours();
  // Putting an end back changes nothing, so don't count the same mistake again.
  if (links.size() == sockets[0].size() && target != originSocket) CheckAnswer();
}

Tween QSLinking::MoveLinkEnd(const Ref<LinkLine>& link, int end, Vec2 place) {
  const float seconds = std::min(Distance(link->End(end).LocalPosition(), place) / 1000, Constants::naturalMoveTime);
  return Tweens::MoveLocalTo(link->End(end), place, seconds).EachStep(link.Get(), [link] { link->UpdateLine(); });
}

// --- The answer

void QSLinking::UpdateLinkColours() {
  for (int row : {0, 1}) {
    for (int i = 0; i < std::ssize(sockets[row]); ++i) {
      const Ref<LinkLine> link = LinkAt(row, i);
      sockets[row][i].outline->SetColor(link && link != held ? mainColour : Palette::surface);
    }
  }
  resetButton->SetInteractable(links.size() > (held ? 1 : 0));
}

void QSLinking::ResetLinks() {
  for (const Ref<LinkLine>& link : std::exchange(links, {})) Destroy(link->object);
  UpdateLinkColours();
}

void QSLinking::CheckAnswer() {
  const bool isCorrect = std::ranges::all_of(links, [this](const Ref<LinkLine>& link) {
    return sockets[0].at(link->sockets[0]).value == sockets[1].at(link->sockets[1]).value;
  });
  SubmitAndShakeIfWrong(*this, isCorrect, *object);
}
