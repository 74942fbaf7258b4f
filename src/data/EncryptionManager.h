// Keeps personal data unreadable in the user database, with the installation's key pair. The same text always gives
// the same cipher text, so that a user name can be looked up.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "data/Parent.h"
#include "data/Student.h"
#include "engine/values/Json.h"

namespace EncryptionManager {

// --- Single values. "" stands for nothing: nothing to encrypt, or no cipher text of this key.
std::string Encrypt(std::string_view text);
std::string Encrypt(std::optional<int64_t> number);
std::string Encrypt(const Json& objectOrList);  // "" for an empty list too

std::string DecryptText(std::string_view cipherText);
std::optional<int64_t> DecryptNumber(std::string_view cipherText);
Json DecryptObject(std::string_view cipherText);
Json DecryptList(std::string_view cipherText);

bool IsBase64String(std::string_view text);

// --- Passwords: the lower-case hexadecimal SHA-256
std::string GetHash(std::string_view input);
bool VerifyHash(std::string_view input, std::string_view digest);  // a missing digest fits nothing

// --- State documents: the members that tell who the child is. A text that is no document throws a JsonError.
std::string EncryptCurrentState(const Json& document);
std::string EncryptCurrentState(const std::string& document);
Json DecryptCurrentStateToDocument(const std::string& stored);
std::string DecryptCurrentState(const std::string& stored);

// --- Rows of the user database
Student EncryptStudent(const Student& student);
Student DecryptStudent(const Student& stored);
Parent EncryptParent(const Parent& parent);
Parent DecryptParent(const Parent& stored);

}  // namespace EncryptionManager
