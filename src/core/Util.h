// Helpers for all screens. The rest of Util is in DayAndSeason.h, ConceptDocuments.h, ActiveServer.h and WebPages.h.
//
//   Util::LoadSpriteToImage("flag_" + country, flag);
//   auto parameters = Util::LoadJson<MarkingParameters>("MarkingParameters", BuildSettings::Instance->productId);
//
// Packaged content loads immediately. Only the loaders that may use the network are tasks. If something can't be found,
// the result is empty: if (Picture picture = Util::LoadImage(name)) …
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
// In GetProductNameFromID, this ID stands for the product of this build.
inline constexpr int thisProduct = 0;
std::string GetProductNameFromID(int productID, Constants::Region region);  // "KelvraMaths"
int GetProductIdFromName(std::string productName);                          // -1 if unknown
std::string GetCurrentAppVersion();
std::string GetAppVersionFromProductID(int productID);

// --- The device. These names are stored and sent to the backend, so they mustn't change.
enum class Platform { ANDROID, IOS, WEBGL };
Platform ActivePlatform();
std::string GetPlatformName();
std::string GetPlatformFamily();
std::string GetTargetAppStore();
void PromptUserForAppStoreReview();

// --- Addresses. The backend client reads them from the build settings for every request.
void SetProductionUrls(std::string region);
std::string FormatSSOProvider(std::string provider);  // "Google", or empty if unknown
// Opens an address in the system's browser. Returns false for anything but web pages, the app store and our other
// products, because some addresses come from outside. Usually returns true even if no program can open the address.
// `openInNewTab` has no effect, because the browser decides that.
bool OpenURL(const std::string& url, bool openInNewTab = true);

// --- Pictures and sounds by name (ContentLoaders.cpp), either from the current exercise or packaged
Picture LoadImage(const std::string& name);
void LoadSpriteToImage(const std::string& spriteName, const Ref<Image>& image);
Clip LoadAudioClip(const std::string& name);
// The same for pictures that are named in questions. They stay loaded until the exercise ends.
Picture LoadQuestionImage(const std::string& name);
void LoadQuestionSpriteToImage(const std::string& spriteName, const Ref<Image>& image);

// --- Speech, from the data folder or else from a bucket: Constants::TTSBucket() or TTSConceptBucket()
Task<Clip> LoadTTS(std::string content, std::string bucketName);
// Returns the clips in the order of the keys, without those that can't be found.
Task<std::vector<Clip>> LoadAudioFromS3ToList(std::vector<std::string> contentList, std::string bucketName);

// --- Concept pages. A type is "scrolling" or "paged".
Task<Picture> LoadConceptImage(std::string name, bool scrollingConcept);
std::string GetCurriculumForConceptId(const std::string& conceptId);  // "eng"
bool ConceptExists(const std::string& conceptType, int conceptId);    // true if packaged
TextAsset LoadConcept(const std::string& conceptType, int conceptId);

// --- Tuning documents (TuningDocuments.cpp): "MarkingParameters" for product 1 is "MarkingParametersMaths". Product 0
// means a document that all products share.
std::string TuningDocumentName(const std::string& fileName, int productId);
// Returns a default T if the document is missing. Throws a JsonError if it is broken.
template <class T>
T LoadJson(const std::string& fileName, int productId) {
  std::string key = TuningDocumentName(fileName, productId);
  return Assets::Has(Assets::Kind::Text, key) ? FromJson<T>(Json::Parse(Assets::LoadText(key).text)) : T{};
}
// Also throws if the document is missing.
Json LoadJsonAsObjectTree(const std::string& fileName, int productId);
inline Template LoadObjectTemplate(const std::string& catalogueKey) { return Assets::LoadTemplate(catalogueKey); }

// --- Pictures named in a question (QuestionPictures.cpp). `Question` can be any record with these members.
struct QuestionTexts {
  std::string question, question_type, a, b, c, d, hint;
};
// Returns the code of a question's style, such as "mc" for "MC 2".
std::string StyleCodeOf(const std::string& questionType);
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
// Returns "apple" for "#apple", and nullopt for anything without "#".
std::optional<std::string> GetImageNameFromString(const std::string& imageName);

// --- Time. The first three are only aliases: use Clock::Local, FromUnixSeconds and ToUnixSeconds.
inline DateTime TimeNow() { return Clock::Local(); }
inline DateTime UnixTimeStampToDateTime(int64_t unixTimeStamp) { return FromUnixSeconds(unixTimeStamp); }
int64_t DateTimeToUnixTimestamp(DateTime time);
std::string GetDaySuffix(int day);  // "st"

// --- Random numbers from min to max - 1. Instead of the first function, use Random::Whole.
int GetRandomInt(int min, int max);
// Returns different numbers. There are fewer than `listLength` if the range is too small.
std::vector<int> GenerateUniqueRandomNumbers(int listLength, int min, int max);

// --- Strings and colours
std::string ReverseString(const std::string& text);
std::string CapitaliseString(const std::string& text);      // the first letter in upper case; use FirstToUpper
std::string LowerString(const std::string& text);           // only the first letter in lower case
Color ColorFromHexValue(const std::string& text);           // "RRGGBB"; white for any other length
std::string ParseForFormulaText(const std::string& text);   // for a FormulaText
std::string ParseFromFormulaText(const std::string& text);  // and back to plain text
// Removes line breaks, control characters and combining accents.
std::string ParseUTF8(const std::string& message);

// --- Positions and touches (Touching.cpp), in world units of the current scene
// Returns whether the Areas of two objects overlap. If either of them has no Area, returns whether they are within 15
// units of each other.
bool Intersects(const SceneObject& a, const SceneObject& b);
inline bool Intersects2D(const SceneObject& a, const SceneObject& b) { return Intersects(a, b); }
bool IsOver(const SceneObject& a, const SceneObject& b, float radius);
float GetDistanceBetween(const SceneObject& a, const SceneObject& b);
bool IsPointWithinObjectBounds(Vec2 point, const SceneObject& object);
Vec2 TouchPosition();  // in canvas units; use Input::PointerPosition
Vec2 TouchWorldPosition();

// --- Things on the screen
// Gives the labels of all children the largest font size at which every one of them fits, and returns that size.
int SetFontSizeToSmallestInChildren(SceneObject& container);
float GetWidthOfText(Text& text);             // use its PreferredSize
void SimulatePress(Button& button);           // use its Press
bool IsTweening(const EngineObject& target);  // use Tweens::IsTweening
bool IsTweening(const std::string& id);       // use Tweens::IsRunning

// --- Waiting (Waiting.cpp)
// Checks the condition every 0.1 s until it is true or the time is up.
// Stops checking it once the owner has been destroyed.
Task<void> AwaitWithTimeOut(Ref<EngineObject> owner, std::function<bool()> condition, float timeLimit);

// --- Pixels (Textures.cpp). Row 0 is the bottom row; an end of -1 means the edge of the picture.
using PixelUpdate = std::function<Color32(Color32 old, int x, int y)>;
void UpdateTexture(Picture texture, const PixelUpdate& UpdatePixel, int startX, int endX, int startY, int endY,
                   bool applyByRow);
void UpdateTexture(Picture texture, const PixelUpdate& UpdatePixel, bool applyByRow);
void SetTextureColor(Picture texture, const Color& color);

}  // namespace Util
