// Keeps personal data unreadable in the user database, with the installation's key pair. The same text always gives
// the same cipher text, so that a user name can be looked up.
#pragma once

#include <concepts>
#include <optional>
#include <string>
#include <string_view>

#include "data/records/Parent.h"
#include "data/records/Student.h"
#include "engine/values/Json.h"

namespace EncryptionManager {

// --- Single values. "" when there is nothing to encrypt.
std::string Encrypt(std::string_view text);
std::string Encrypt(std::optional<int64_t> number);
std::string Encrypt(const std::same_as<Json> auto& objectOrList) {
  return Encrypt(std::string_view(objectOrList.Size() > 0 || objectOrList.IsObject() ? objectOrList.Write() : ""));
}
// The empty value when there is nothing to decrypt, or it is no cipher text of this key: older rows hold plain texts.
template <class T>
T Decrypt(std::string_view cipherText) = delete;
template <>
std::string Decrypt(std::string_view cipherText);
template <>
std::optional<int64_t> Decrypt(std::string_view cipherText);
template <>
Json Decrypt(std::string_view cipherText);  // an object or a list

bool IsBase64String(std::string_view text);  // might be: text that passes need not decode

// --- Passwords
std::string GetHash(std::string_view input);                       // lower-case hexadecimal SHA-256
bool VerifyHash(std::string_view input, std::string_view digest);  // a missing digest fits nothing

// --- State documents: the members that tell who the child is. "" and "null" stand for no document; a text that is
// none throws a JsonError.
std::string EncryptDocument(const Json& document);
std::string EncryptCurrentState(const std::same_as<Json> auto& document) { return EncryptDocument(document); }
std::string EncryptCurrentState(std::string_view document);
Json DecryptCurrentStateToDocument(std::string_view stored);
std::string DecryptCurrentState(std::string_view stored);

// --- Rows of the user database. Names that are missing stand there as "".
Student EncryptStudent(const Student& student, const Json& document);  // the student's, as it is to be stored
Student DecryptStudent(const Student& stored);
Parent EncryptParent(const Parent& parent);
Parent DecryptParent(const Parent& stored);

}  // namespace EncryptionManager
