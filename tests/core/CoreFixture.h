// Gives each test its own packaged content, data folder and bucket.
#pragma once

#include <gtest/gtest.h>

#include "../engine/values/CollectedLog.h"
#include "../support/Finish.h"
#include "../support/ScopedProductSettings.h"
#include "../support/TemporaryFolder.h"
#include "../support/backend/HttpServer.h"
#include "core/Constants.h"
#include "core/Util.h"
#include "core/content/AssetManager.h"
#include "core/content/CommunicateWithS3.h"
#include "engine/storage/DataFolder.h"
#include "engine/storage/Files.h"

struct CoreFixture : testing::Test {
  TemporaryFolder packaged, data;
  HttpServer bucket;
  Deployment deployment = Deployment::Get();
  std::string index;

  CoreFixture() {
    DataFolder::Use(data.path);
    Deployment::Get().speechBucket = bucket.Address();
    Deployment::Get().conceptBucket = bucket.Address();
  }
  ~CoreFixture() override {
    AssetManager::ReleaseQuestionSprites();
    AssetManager::ReleaseQuestionAudio();
    AssetManager::ReleaseConceptSprites();
    DataFolder::Use("");
    Deployment::Get() = deployment;
    Package({});
  }

  // Packages assets by kind and key: "picture apple". An asset's name is the last part of its key, or comes after a
  // space.
  void Package(const std::vector<std::string>& assets) {
    std::string lines;
    for (const std::string& asset : assets) {
      const size_t endOfKind = asset.find(' ');
      const size_t endOfKey = asset.find(' ', endOfKind + 1);
      const std::string kind = asset.substr(0, endOfKind);
      const std::string key = asset.substr(endOfKind + 1, endOfKey - endOfKind - 1);
      const bool hasName = endOfKey != asset.npos;
      const std::string name = hasName ? asset.substr(endOfKey + 1) : key.substr(key.rfind('/') + 1);
      lines += kind + "\t" + key + "\t" + kind + "\t" + name + "\n";
    }
    Store(packaged.path / "index", lines);
    Store(packaged.path / "picture", svg);
    Store(packaged.path / "sound", SilentMp3());
    Assets::Open(packaged.path);
  }
  void Store(const std::filesystem::path& file, const std::string& content) {
    ASSERT_TRUE(Files::Write(file, content));
  }
  void PutInBucket(const std::string& path, const std::string& content) {
    bucket.On("GET", path, [=](const HttpRequest&) { return HttpAnswer{.body = content}; });
  }
  std::vector<std::string> AskedFor() {
    std::vector<std::string> paths;
    for (const HttpRequest& request : bucket.Requests()) paths.push_back(request.path);
    return paths;
  }

  static constexpr const char* svg = R"(<svg xmlns="http://www.w3.org/2000/svg" width="20" height="10"/>)";
  static std::string SilentMp3() {
    const std::string frame = "\xFF\xFB\x90\xC4" + std::string(413, '\0');
    std::string file;
    for (int i = 0; i < 10; i++) file += frame;
    return file;
  }
};
