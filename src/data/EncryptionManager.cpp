#include "data/EncryptionManager.h"

#include <algorithm>

#include "core/Constants.h"
#include "data/PersonalMembers.h"
#include "engine/storage/Encryption.h"
#include "engine/values/Chars.h"
#include "engine/values/Numbers.h"

namespace EncryptionManager {

// --- Single values

std::string Encrypt(std::string_view text) {
  if (text.empty()) return "";
  return Encryption::Base64(Encryption::Encrypt(text, Constants::encryptionKey(), Constants::encryptionIV()));
}

std::string Encrypt(std::optional<int64_t> number) { return number ? Encrypt(std::to_string(*number)) : ""; }

template <>
std::string Decrypt(std::string_view cipherText) {
  if (!IsBase64String(cipherText)) return "";
  auto bytes = Encryption::FromBase64(Chars::Trim(cipherText));
  if (!bytes) return "";
  auto plain = Encryption::Decrypt(*bytes, Constants::encryptionKey(), Constants::encryptionIV());
  // Plain text that looks like ciphertext can decrypt by chance, but hardly ever to valid UTF-8.
  return plain && ReplaceInvalidUtf8(*plain) == *plain ? *plain : "";
}

template <>
std::optional<int64_t> Decrypt(std::string_view cipherText) {
  return ParseInt64(Decrypt<std::string>(cipherText));
}

template <>
Json Decrypt(std::string_view cipherText) {
  std::string plain = Decrypt<std::string>(cipherText);
  if (!plain.starts_with('{') && !plain.starts_with('[')) return {};
  try {
    return Json::Parse(plain);
  } catch (const JsonError&) {
    return {};
  }
}

bool IsBase64String(std::string_view text) {
  auto isBase64Digit = [](char c) { return isalnum(static_cast<unsigned char>(c)) || c == '+' || c == '/'; };
  const std::string trimmed = Chars::Trim(text);
  if (trimmed.size() % 4 != 0) return false;

  const size_t digits = trimmed.find_last_not_of('=') + 1;
  const size_t padding = trimmed.size() - digits;
  return padding <= 3 && std::all_of(trimmed.begin(), trimmed.begin() + digits, isBase64Digit);
}

// --- Passwords

std::string GetHash(std::string_view input) { return Encryption::Hex(Encryption::Sha256(input)); }

bool VerifyHash(std::string_view input, std::string_view digest) {
  return std::ranges::equal(GetHash(input), digest, {}, {}, [](unsigned char c) { return tolower(c); });
}

// --- State documents

namespace {

using PersonalMembers::Kind, PersonalMembers::Member;

// Calls the function with each member that is encrypted, and with the section that may contain it.
template <class Function>
void ForEachEncryptedMember(const Json& document, Function function) {
  const Json universal = document["universal"];
  for (const Member& member : PersonalMembers::universal) function(universal, member);
  function(universal, Member{"token", Kind::Text});  // not personal, but secret

  for (const char* product : {"maths", "english", "tables", "spell"}) {
    for (const Member& member : PersonalMembers::ofProduct) function(document[product], member);
  }
}

// Returns "" if there's nothing to encrypt: the member is empty, or it's a number, an object or a list that is already
// encrypted.
std::string EncryptMember(const Json& member, Kind kind) {
  switch (kind) {
    case Kind::Text: return Encrypt(member.As<std::string>());
    case Kind::Number: return Encrypt(ParseInt64(member.As<std::string>()));  // sign-up stores it as text
    case Kind::Object: return member.IsObject() ? Encrypt(member) : "";
    case Kind::List: return member.IsList() ? Encrypt(member) : "";
  }
  return "";
}

// Returns null if the member wasn't encrypted.
Json DecryptMember(const Json& member, Kind kind) {
  if (!member.IsString()) return {};
  const std::string cipherText = member.As<std::string>();
  if (kind == Kind::Text) {
    const std::string text = Decrypt<std::string>(cipherText);
    return text.empty() ? Json() : Json(text);
  }
  if (kind == Kind::Number) {
    const auto number = Decrypt<std::optional<int64_t>>(cipherText);
    return number ? Json(*number) : Json();
  }

  const Json objectOrList = Decrypt<Json>(cipherText);
  const bool hasRightKind = kind == Kind::List ? objectOrList.IsList() : objectOrList.IsObject();
  return hasRightKind ? objectOrList : Json();
}

bool HoldsDocument(std::string_view text) { return !text.empty() && text != "null"; }

Json ParseDocument(std::string_view text) {
  Json document = Json::Parse(text);
  if (!document.IsObject()) throw JsonError("a state document must be an object");
  return document;
}

std::string WriteEncrypted(const Json& original) {
  Json document = original.Copy();
  ForEachEncryptedMember(document, [](Json section, const Member& member) {
    const std::string cipherText = EncryptMember(section[member.name], member.kind);
    if (!cipherText.empty()) section.Set(member.name, cipherText);
  });
  return document.Write();
}

}  // namespace

std::string EncryptPersonalData(const Json& document) { return document.IsNull() ? "" : WriteEncrypted(document); }

std::string EncryptCurrentState(std::string_view document) {
  return HoldsDocument(document) ? WriteEncrypted(ParseDocument(document)) : "";
}

Json DecryptCurrentStateToDocument(std::string_view stored) {
  if (!HoldsDocument(stored)) return {};
  Json document = ParseDocument(stored);
  ForEachEncryptedMember(document, [](Json section, const Member& member) {
    const Json plain = DecryptMember(section[member.name], member.kind);
    if (!plain.IsNull()) section.Set(member.name, plain);
  });
  return document;
}

std::string DecryptCurrentState(std::string_view stored) {
  return HoldsDocument(stored) ? DecryptCurrentStateToDocument(stored).Write() : std::string(stored);
}

// --- Rows

namespace {

std::optional<std::string> EncryptOptional(const std::optional<std::string>& text) {
  std::string cipherText = Encrypt(text.value_or(""));
  return cipherText.empty() ? std::nullopt : std::optional(cipherText);
}

std::optional<std::string> DecryptName(const std::optional<std::string>& stored) {
  std::string name = Decrypt<std::string>(stored.value_or(""));
  return name.empty() ? std::nullopt : std::optional(name);
}

// Older rows contain the token unencrypted.
std::string DecryptToken(const std::string& stored) {
  std::string token = Decrypt<std::string>(stored);
  return token.empty() ? stored : token;
}

}  // namespace

Student EncryptStudent(const Student& student, const Json& document) {
  return {.id = student.id,
          .username = Encrypt(student.username),
          .password = student.password,  // already a hash
          .first_name = Encrypt(student.first_name.value_or("")),
          .last_name = EncryptOptional(student.last_name),
          .api_token = Encrypt(student.api_token),
          .family_id = student.family_id,
          .is_velmix_user = student.is_velmix_user,
          .json = EncryptPersonalData(document),
          .updated_at = student.updated_at};
}

Student DecryptStudent(const Student& stored) {
  return {.id = stored.id,
          .username = Decrypt<std::string>(stored.username),
          .password = stored.password,
          .first_name = DecryptName(stored.first_name),
          .last_name = DecryptName(stored.last_name),
          .api_token = DecryptToken(stored.api_token),
          .family_id = stored.family_id,
          .is_velmix_user = stored.is_velmix_user,
          .json = DecryptCurrentState(stored.json),
          .updated_at = stored.updated_at};
}

Parent EncryptParent(const Parent& parent) {
  return {.id = parent.id,
          .email = Encrypt(parent.email),
          .first_name = Encrypt(parent.first_name.value_or("")),
          .last_name = EncryptOptional(parent.last_name),
          .family_id = parent.family_id,
          .api_token = Encrypt(parent.api_token),
          .updated_at = parent.updated_at};
}

Parent DecryptParent(const Parent& stored) {
  return {.id = stored.id,
          .email = Decrypt<std::string>(stored.email),
          .first_name = DecryptName(stored.first_name),
          .last_name = DecryptName(stored.last_name),
          .family_id = stored.family_id,
          .api_token = DecryptToken(stored.api_token),
          .updated_at = stored.updated_at};
}

}  // namespace EncryptionManager
