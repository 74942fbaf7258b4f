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
  for (unsigned char byte : text) before = (before ^ byte) * 1099511628211u;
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
  if (std::string spoken = SpokenText(text); !spoken.empty()) wishes.AddClip(key, spoken);
}

void PackagePart::RemoveOtherFiles() const {
  std::vector<fs::path> others;  // includes broken links
  if (fs::exists(folder)) {
    for (const auto& entry : fs::recursive_directory_iterator(folder))
      if (!fs::is_directory(entry.symlink_status()) && !files.contains(entry.path().lexically_relative(folder)))
        others.push_back(entry.path());
  }
  for (const fs::path& file : others) fs::remove(file);
}

void Package::Make(const std::string& name, SourceFiles sources, const std::function<void(PackagePart&)>& make) {
  fs::path listing = folder / name / partListing;
  std::string fingerprint = FingerprintOf(std::move(sources) + FilesBelow("tools/content"));
  if (!ReadIfThere(listing).starts_with(fingerprint)) {
    fs::remove(listing);  // so that an interrupted part is made again
    std::printf("Making %s\n", name.c_str());
    PackagePart part(folder / name);
    make(part);
    part.RemoveOtherFiles();
    if (std::string wished = part.wishes.Text(); !wished.empty()) WritePackageFile(part.folder / partWishes, wished);
    WritePackageFile(listing, fingerprint + part.lines);
  }
  LeaveAsItIs(name);
}

void Package::LeaveAsItIs(const std::string& part) {
  std::string listing = ReadIfThere(folder / part / partListing);
  lines += listing.substr(std::min(listing.find('\n') + 1, listing.size()));
  if (fs::path file = folder / part / partWishes; fs::exists(file)) {
    wishes.Read(ReadSource(file));
    wishFiles.push_back(file);
  }
}

std::string Package::SecondKeyLines() const {
  CatalogueIndex index(lines);
  Problems problems;
  for (auto& [name, place] : wishes.pictures)
    if (!index.Find("picture", name)) problems.Add(place, fmt::format("there is no picture \"{}\"", name));
  problems.ThrowIfAny();

  std::string listed;
  for (auto& [second, key] : wishes.secondKeys) {
    auto& [kind, path] = second;
    const CatalogueEntry* first = index.Find(kind, key);
    std::string secondKey = kind == "picture" ? PictureKey(path) : path, name = path.substr(path.rfind('/') + 1);
    if (first) listed += CatalogueIndex::Write({{kind, secondKey, first->file, name}});
    else problems.Add(path, fmt::format("there is no {} \"{}\"", kind, key));
  }
  problems.ThrowIfAny();
  return listed;
}

void Package::WriteIndex() const {
  CatalogueIndex index(lines + SecondKeyLines());
  if (auto twice = index.FindDuplicate()) {
    throw std::runtime_error(fmt::format("two assets are called {} {}: {}", twice->kind, twice->key, twice->file));
  }
  std::string text = index.Text();
  if (fs::path file = folder / CatalogueIndex::fileName; ReadIfThere(file) != text) WritePackageFile(file, text);
}

std::string PictureKey(std::string path) {
  if (path.starts_with("Scrolling/") || path.starts_with("CE/")) {
    size_t name = path.find('/') + 1;
    std::transform(path.begin() + name, path.end(), path.begin() + name,
                   [](unsigned char c) { return std::tolower(c); });
  }
  return path;
}
