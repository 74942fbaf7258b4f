#include "network/ConceptDocuments.h"

#include "core/BuildSettings.h"
#include "core/Constants.h"
#include "core/content/CommunicateWithS3.h"
#include "engine/values/Log.h"
#include "network/NetworkManager.h"

// Scrolling pages that aren't published yet are in folders of their own.
static std::string FolderOfScrollingPage(const std::string& conceptId) {
  constexpr char markOfTestPages[] = "12345";  // anywhere in the ID
  const bool isTestPage = conceptId.contains(markOfTestPages);
  if (isTestPage) return "test/";
  return BuildSettings::Instance->enableDevConcepts ? "review/" : "";
}

std::string ConceptDocumentKey(int conceptId, bool scrollingConcept) {
  const std::string id = std::to_string(conceptId);
  const std::string fileName = Util::GetCurriculumForConceptId(id) + "_" + id + ".json";
  if (!scrollingConcept) return std::string(Constants::conceptVersionFallback) + "/concepts/concept_" + fileName;
  return std::string(Constants::conceptVersion) + "/concepts/" + FolderOfScrollingPage(id) + fileName;
}

static bool IsJsonObject(const std::string& text) {
  try {
    return Json::Parse(text).IsObject();
  } catch (const JsonError&) {
    return false;
  }
}

// Returns an empty asset if the device is offline, or if the download isn't a document but, for example, an error page.
static Task<TextAsset> DownloadDocument(std::string key) {
  if (!NetworkManager::Instance || !NetworkManager::Instance->internetIsAvailable) co_return {};
  auto text = co_await CommunicateWithS3::Download(Constants::ConceptBucket(), key);
  if (!text) co_return {};
  if (IsJsonObject(*text)) co_return TextAsset{key, *text};
  Log::Error("The downloaded {} is damaged, so the packaged document is used", key);
  co_return {};
}

Task<TextAsset> Util::LoadConceptFromS3(int conceptId, bool scrollingConcept) {
  TextAsset document = co_await DownloadDocument(ConceptDocumentKey(conceptId, scrollingConcept));
  if (!document && scrollingConcept) document = LoadConcept("scrolling", conceptId);
  co_return document ? document : LoadConcept("paged", conceptId);
}

Task<TextAsset> Util::LoadGlossaryFromS3(std::string glossaryFileName) {
  const std::string key = std::string(Constants::conceptVersion) + "/glossaries/" + glossaryFileName + ".json";
  TextAsset downloaded = co_await DownloadDocument(key);
  if (downloaded) co_return downloaded;

  const std::string productGlossary = "eng_glossary_" + std::to_string(BuildSettings::Instance->productId);
  for (const std::string& name : {glossaryFileName, productGlossary}) {
    if (Assets::Has(Assets::Kind::Text, name)) co_return Assets::LoadText(name);
  }
  co_return Assets::LoadText("eng_glossary_1");
}
