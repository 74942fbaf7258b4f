// The helpers that every screen uses. The rest of Util: DayAndSeason.h, ConceptDocuments.h, ActiveServer.h, WebPages.h.
//
//   Util::LoadSpriteToImage("flag_" + country, flag);
//   auto parameters = Util::LoadJson<MarkingParameters>("MarkingParameters", BuildSettings::Instance->productId);
//
// All packaged content is on the device, so its loaders give it back at once. Only what may come from the network is a
// task. What is found nowhere is empty: if (Picture picture = Util::LoadImage(name)) …
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "core/Constants.h"
#include "core/KelvraCore.h"
#include "engine/assets/Catalogue.h"
#include "engine/tasks/Task.h"
#include "engine/values/Clock.h"
#include "engine/values/JsonRecords.h"

class Button;
class Image;
class Text;

namespace Util {

// --- Product and version (Environment.cpp)
std::string GetProduct();  // "Maths"
// Product 0 stands for the build's.
std::string GetProductNameFromID(int productID, Constants::Region region);  // "KelvraMaths"
int GetProductIdFromName(std::string productName);                          // -1 for an unknown one
std::string GetCurrentAppVersion();
std::string GetAppVersionFromProductID(int productID);

// --- The device. The labels are stored and sent as they are.
enum class Platform { ANDROID, IOS, WEBGL };
Platform ActivePlatform();
std::string GetPlatformName();
std::string GetPlatformFamily();
std::string GetTargetAppStore();
void PromptUserForAppStoreReview();

// --- Addresses. The backend client reads them from the build settings at every request.
void SetUrls(const Constants::Addresses& addresses);
void SetProductionUrls(std::string region);
std::string FormatSSOProvider(std::string provider);  // "Google", empty for an unknown one
// In the system's browser. Opens web pages and sibling products only, since some addresses come from outside.
bool OpenURL(const std::string& url, bool openInNewTab = true);  // false, and logged, when nothing opens

// --- Pictures and sounds by name (ContentLoaders.cpp): of the running exercise, else packaged
Picture LoadImage(const std::string& name);
void LoadSpriteToImage(const std::string& spriteName, const Ref<Image>& image);
Clip LoadAudioClip(const std::string& name);
// The same for pictures that questions name. They stay loaded until the exercise ends.
Picture LoadQuestionImage(const std::string& name);
void LoadQuestionSpriteToImage(const std::string& spriteName, const Ref<Image>& image);

// --- Speech: from the data folder, else from the bucket Constants::TTSBucket() or TTSConceptBucket()
Task<Clip> LoadTTS(std::string content, std::string bucketName);
// In the order of the keys, without those that are found nowhere.
Task<std::vector<Clip>> LoadAudioFromS3ToList(std::vector<std::string> contentList, std::string bucketName);

// --- Concept pages. A type is "scrolling" or "paged".
Task<Picture> LoadConceptImage(std::string name, bool scrollingConcept);
std::string GetCurriculumForConceptId(const std::string& conceptId);  // "eng"
bool ConceptExists(const std::string& conceptType, int conceptId);    // packaged
TextAsset LoadConcept(const std::string& conceptType, int conceptId);

// --- Tuning documents (TuningDocuments.cpp): "MarkingParameters" for product 1 is "MarkingParametersMaths". With
// product 0, one document is for all.
std::string TuningDocumentName(const std::string& fileName, int productId);
// A missing document gives T as it is made new, a broken one throws a JsonError.
template <class T>
T LoadJson(const std::string& fileName, int productId) {
  std::string key = TuningDocumentName(fileName, productId);
  return Assets::Has(Assets::Kind::Text, key) ? FromJson<T>(Json::Parse(Assets::LoadText(key).text)) : T{};
}
// A missing one throws too.
Json LoadJsonAsObjectTree(const std::string& fileName, int productId);
inline Template LoadObjectTemplate(const std::string& catalogueKey) { return Assets::LoadTemplate(catalogueKey); }

// The document "XADayThresholds": below which age how many questions a day are asked; ten at or above the last.
struct XADayThresholds {
  Decimal threshold5ADay = Decimal(6.06), threshold6ADay = Decimal(8.12), threshold7ADay = Decimal(9.66);
  Decimal threshold8ADay = Decimal(10.86), threshold9ADay = Decimal(12.32);
  RECORD(threshold5ADay, threshold6ADay, threshold7ADay, threshold8ADay, threshold9ADay)
};

// --- Pictures that a question names (QuestionPictures.cpp). Question is any record with these members.
struct QuestionTexts {
  std::string question, question_type, a, b, c, d, hint;
};
std::vector<std::string> GetImagesInQuestion(const QuestionTexts& question);
template <class Question>
std::vector<std::string> GetImagesInQuestion(const Question& question) {
  auto text = [](const auto& field) {
    if constexpr (requires { field.has_value(); }) return field.value_or("");
    else return field;
  };
  return GetImagesInQuestion(QuestionTexts{text(question.question), text(question.question_type), text(question.a),
                                           text(question.b), text(question.c), text(question.d), text(question.hint)});
}
// "#apple" names "apple"; a text without "#" names nothing.
std::optional<std::string> GetImageNameFromString(const std::string& imageName);

// --- Time. The first three are second names: use Clock::Local, FromUnixSeconds and ToUnixSeconds.
inline DateTime TimeNow() { return Clock::Local(); }
inline DateTime UnixTimeStampToDateTime(int64_t unixTimeStamp) { return FromUnixSeconds(unixTimeStamp); }
int64_t DateTimeToUnixTimestamp(DateTime time);
std::string GetDaySuffix(int day);  // "st"

// --- Chance: from min up to, but without, max. Use Random::Whole for the first.
int GetRandomInt(int min, int max);
// Different ones; fewer than asked for when there are not so many.
std::vector<int> GenerateUniqueRandomNumbers(int listLength, int min, int max);

// --- Texts and colours
std::string ReverseString(const std::string& text);
std::string CapitaliseString(const std::string& text);      // the first letter; use FirstToUpper
std::string LowerString(const std::string& text);           // the same in lower case
Color ColorFromHexValue(const std::string& text);           // "RRGGBB", else white
std::string ParseForFormulaText(const std::string& text);   // for a FormulaText
std::string ParseFromFormulaText(const std::string& text);  // and back to plain text
// Without line breaks, control characters and loose accents.
std::string ParseUTF8(const std::string& message);

// --- Places and touches (Touching.cpp), in world units of the running scene
// Whether the areas of two objects touch. Without areas on both: whether they are within 15 units.
bool Intersects(const SceneObject& a, const SceneObject& b);
inline bool Intersects2D(const SceneObject& a, const SceneObject& b) { return Intersects(a, b); }
bool IsOver(const SceneObject& a, const SceneObject& b, float radius);
float GetDistanceBetween(const SceneObject& a, const SceneObject& b);
bool IsPointWithinObjectBounds(Vec2 point, const SceneObject& object);
Vec2 TouchPosition();  // use Input::PointerPosition
Vec2 TouchWorldPosition();

// --- Things on the screen
// Gives the texts of all children the size that fits each of them, and returns it.
int SetFontSizeToSmallestInChildren(SceneObject& container);
float GetWidthOfText(Text& text);        // use its PreferredSize
void SimulatePress(Button& button);      // use its Press
bool IsTweening(const Living& target);   // use Tweens::IsMoving
bool IsTweening(const std::string& id);  // use Tweens::IsRunning

// --- Waiting (Waiting.cpp)
// Tests every 0.1 s until the condition holds or the time is over.
// The condition is not asked any more once its owner is gone.
Task<void> AwaitWithTimeOut(Ref<Living> owner, std::function<bool()> condition, float timeLimit);

// --- Pixels (Textures.cpp). Row 0 is the bottom row; an end of -1 is the picture's edge.
using PixelUpdate = std::function<Color32(Color32 old, int x, int y)>;
void UpdateTexture(Picture texture, const PixelUpdate& UpdatePixel, int startX, int endX, int startY, int endY,
                   bool applyByRow);
void UpdateTexture(Picture texture, const PixelUpdate& UpdatePixel, bool applyByRow);
void SetTextureColor(Picture texture, const Color& color);

}  // namespace Util
