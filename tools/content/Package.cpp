#include "Package.h"

#include <fmt/format.h>

#include <algorithm>
#include <cerrno>
#include <cstdio>
#include <fstream>
#include <iterator>

#include "LineReader.h"
#include "SpokenText.h"
#include "engine/assets/CatalogueIndex.h"

namespace fs = std::filesystem;

namespace {

constexpr const char* partListing = "listing";  // the fingerprint of the sources, then the part's index lines
constexpr const char* partWishes = "wishes";

void WritePackageFile(const fs::path& file, std::string_view content) {
  fs::create_directories(file.parent_path());
  std::ofstream stream(file, std::ios::binary);
  stream.write(content.data(), std::streamsize(content.size()));
  if (!stream.flush()) throw CannotWrite(file);
}

std::string ReadIfThere(const fs::path& file) { return fs::exists(file) ? ReadSource(file) : ""; }

std::string FingerprintOf(const SourceFiles& sources) {
  uint64_t fingerprint = Fingerprint("");
  for (const fs::path& file : sources)
    fingerprint = Fingerprint(ReadSource(file), Fingerprint(file.string(), fingerprint));
  return fmt::format("{:016x}\n", fingerprint);
}

}  // namespace

SourceFiles FilesBelow(const fs::path& folder, std::string_view ending) {
  SourceFiles files;
  if (!fs::exists(folder)) return files;
  for (const auto& entry : fs::recursive_directory_iterator(folder))
    if (entry.is_regular_file() && entry.path().string().ends_with(ending)) files.push_back(entry.path());
  std::ranges::sort(files);
  return files;
}

SourceFiles operator+(SourceFiles first, const SourceFiles& second) {
  first.insert(first.end(), second.begin(), second.end());
  return first;
}

std::system_error CannotWrite(const fs::path& file) {
  return {errno, std::generic_category(), "cannot write " + file.string()};
}

std::string ReadSource(const fs::path& file) {
  std::ifstream stream(file, std::ios::binary);
  if (!stream) throw std::runtime_error("cannot read " + file.string());
  return {std::istreambuf_iterator(stream), {}};
}

uint64_t Fingerprint(std::string_view text, uint64_t before) {
  constexpr uint64_t prime = 1099511628211u;  // FNV-1a
  for (unsigned char byte : text) before = (before ^ byte) * prime;
  return before;
}

void PackagePart::Write(const std::string& file, std::string_view content) {
  WritePackageFile(folder / file, content);
  Keep(file);
}

void PackagePart::Add(std::string_view kind, const std::string& key, const std::string& ending,
                      std::string_view content) {
  WritePackageFile(folder / (key + ending), content);
  List(kind, key, key + ending);
}

void PackagePart::List(std::string_view kind, const std::string& key, const std::string& file, std::string name) {
  if (name.empty()) name = key.substr(key.rfind('/') + 1);
  lines += CatalogueIndex::Write({{kind, key, (folder.filename() / file).native(), name}});
  Keep(file);
}

void PackagePart::AddClip(const std::string& key, const std::string& text) {
  const std::string spoken = SpokenText(text);
  if (!spoken.empty()) wishes.AddClip(key, spoken);
}

void PackagePart::RemoveOtherFiles() const {
  if (!fs::exists(folder)) return;
  std::vector<fs::path> others;
  for (const auto& entry : fs::recursive_directory_iterator(folder)) {
    const bool isFolder = fs::is_directory(entry.symlink_status());  // also false for broken links
    const bool isNeeded = files.contains(entry.path().lexically_relative(folder));
    if (!isFolder && !isNeeded) others.push_back(entry.path());
  }
  for (const fs::path& file : others) fs::remove(file);
}

void Package::Make(const std::string& name, SourceFiles sources, const std::function<void(PackagePart&)>& make) {
  const fs::path listing = folder / name / partListing;
  const std::string fingerprint = FingerprintOf(std::move(sources) + FilesBelow("tools/content"));
  const bool isUpToDate = ReadIfThere(listing).starts_with(fingerprint);
  if (!isUpToDate) {
    fs::remove(listing);  // so that an interrupted part is made again
    std::printf("Making %s\n", name.c_str());
    PackagePart part(folder / name);
    make(part);
    part.RemoveOtherFiles();
    const std::string wishText = part.wishes.Text();
    if (!wishText.empty()) WritePackageFile(part.folder / partWishes, wishText);
    WritePackageFile(listing, fingerprint + part.lines);
  }
  AddMadePart(name);
}

void Package::AddMadePart(const std::string& part) {
  const std::string listing = ReadIfThere(folder / part / partListing);
  const size_t firstLineEnd = listing.find('\n');
  if (firstLineEnd != listing.npos) lines += listing.substr(firstLineEnd + 1);

  const fs::path wishFile = folder / part / partWishes;
  if (!fs::exists(wishFile)) return;
  wishes.Read(ReadSource(wishFile));
  wishFiles.push_back(wishFile);
}

void Package::RequireUsedPictures(const CatalogueIndex& index) const {
  Problems problems;
  for (auto& [name, place] : wishes.pictures)
    if (!index.Find("picture", name)) problems.Add(place, fmt::format("there is no picture \"{}\"", name));
  problems.ThrowIfAny();
}

std::string Package::SecondKeyLines(const CatalogueIndex& index) const {
  std::string secondKeyLines;
  Problems problems;
  for (auto& [second, key] : wishes.secondKeys) {
    auto& [kind, path] = second;
    const CatalogueEntry* entry = index.Find(kind, key);
    if (!entry) {
      problems.Add(path, fmt::format("there is no {} \"{}\"", kind, key));
      continue;
    }
    const std::string secondKey = kind == "picture" ? PictureKey(path) : path;
    const std::string name = path.substr(path.rfind('/') + 1);
    secondKeyLines += CatalogueIndex::Write({{kind, secondKey, entry->file, name}});
  }
  problems.ThrowIfAny();
  return secondKeyLines;
}

void Package::WriteIndex() const {
  const CatalogueIndex firstKeys(lines);
  RequireUsedPictures(firstKeys);
  const CatalogueIndex index(lines + SecondKeyLines(firstKeys));
  if (auto twice = index.FindDuplicate()) {
    throw std::runtime_error(fmt::format("two assets are called {} {}: {}", twice->kind, twice->key, twice->file));
  }

  const std::string text = index.Text();
  const fs::path file = folder / CatalogueIndex::fileName;
  if (ReadIfThere(file) != text) WritePackageFile(file, text);
}

std::string PictureKey(std::string path) {
  const bool isForConceptPages = path.starts_with("Scrolling/") || path.starts_with("CE/");
  if (!isForConceptPages) return path;

  // The app looks these up in lower case, however the lesson writes their names.
  const auto name = path.begin() + std::ptrdiff_t(path.find('/')) + 1;
  std::transform(name, path.end(), name, [](unsigned char letter) { return std::tolower(letter); });
  return path;
}
