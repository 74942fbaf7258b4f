// Encrypts personal data in the user database, with the key of this installation. The same text always gives the same
// ciphertext, so usernames can be looked up.
#pragma once

#include <concepts>
#include <optional>
#include <string>
#include <string_view>

#include "data/records/Parent.h"
#include "data/records/Student.h"
#include "engine/values/Json.h"

namespace EncryptionManager {

// --- Single values. Encrypt returns "" for an empty string, an empty list or a missing number.
std::string Encrypt(std::string_view text);
std::string Encrypt(std::optional<int64_t> number);
std::string Encrypt(const std::same_as<Json> auto& objectOrList) {
  return Encrypt(std::string_view(objectOrList.Size() > 0 || objectOrList.IsObject() ? objectOrList.Write() : ""));
}
// Returns an empty value if the text is empty or wasn't encrypted with this key. This isn't an error, because older
// rows contain plain text.
template <class T>
T Decrypt(std::string_view cipherText) = delete;
template <>
std::string Decrypt(std::string_view cipherText);
template <>
std::optional<int64_t> Decrypt(std::string_view cipherText);
template <>
Json Decrypt(std::string_view cipherText);  // an object or a list

bool IsBase64String(std::string_view text);  // only checks the form; decoding may still fail

// --- Passwords
std::string GetHash(std::string_view input);                       // lower-case hexadecimal SHA-256
bool VerifyHash(std::string_view input, std::string_view digest);  // an empty digest never matches

// --- State documents. Only the members that identify the child are encrypted. "" and "null" mean no document. Any
// other text that isn't a document throws a JsonError.
std::string EncryptPersonalData(const Json& document);
std::string EncryptCurrentState(const std::same_as<Json> auto& document) { return EncryptPersonalData(document); }
std::string EncryptCurrentState(std::string_view document);
Json DecryptCurrentStateToDocument(std::string_view stored);
std::string DecryptCurrentState(std::string_view stored);

// --- Rows of the user database. A missing first name is stored as "".
Student EncryptStudent(const Student& student, const Json& document);  // `document` is the student's state
Student DecryptStudent(const Student& stored);
Parent EncryptParent(const Parent& parent);
Parent DecryptParent(const Parent& stored);

}  // namespace EncryptionManager
