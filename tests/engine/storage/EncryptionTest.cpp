#include <gtest/gtest.h>

#include "engine/storage/Encryption.h"

namespace {
const std::string testKey = "0123456789abcdef0123456789abcdef";
const std::string testVector = "fedcba9876543210";
}  // namespace

TEST(Encryption, CiphertextMatchesThatOfOtherPrograms) {
  // Made with: printf %s TEXT | openssl enc -aes-256-cbc -K … -iv … -base64 -A
  for (auto [plain, cipher] : {std::pair{"Zoë", "xqaOrqGUAH3wa9MAtdCDGQ=="},
                               {"exactly 16 bytes", "GqzOiqKIggQG50k2bPgp3YZAEV+uai7NTgc02kkx5P0="},
                               {"", "BJiXSBVu/WANms7iJn3Mww=="}}) {
    const std::string encrypted = Encryption::Encrypt(plain, testKey, testVector);
    EXPECT_EQ(Encryption::Base64(encrypted), cipher);
    EXPECT_EQ(Encryption::Decrypt(encrypted, testKey, testVector), plain);
  }
}

TEST(Encryption, InvalidCiphertextIsNotDecrypted) {
  std::string cipher = Encryption::Encrypt("some text", testKey, testVector);
  for (auto& broken : {std::string(), cipher.substr(1), cipher + "x", std::string(16, 'x')}) {
    EXPECT_EQ(Encryption::Decrypt(broken, testKey, testVector), std::nullopt);
  }
  EXPECT_THROW(Encryption::Encrypt("text", "short key", testVector), std::invalid_argument);
  EXPECT_THROW(Encryption::Decrypt(cipher, testKey, ""), std::invalid_argument);
}

TEST(Encryption, Digest) {
  EXPECT_EQ(Encryption::Hex(Encryption::Sha256("abc")),
            "ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad");
}

TEST(Encryption, Base64KeepsBytesOfAnyLength) {
  std::string bytes;
  for (int length = 0; length < 70; length++) {
    EXPECT_EQ(Encryption::FromBase64(Encryption::Base64(bytes)), bytes);
    bytes += static_cast<char>(length * 37);
  }
  EXPECT_EQ(Encryption::Base64("\xfb\xff\xfe"), "+//+");
}

TEST(Encryption, InvalidBase64IsRejected) {
  for (auto text : {"abc", "a===", "====", "ab=c", "ab==abcd", "abcd\n", " abc", "ab-_", "abcd====", "äb="}) {
    EXPECT_EQ(Encryption::FromBase64(text), std::nullopt) << text;
  }
}

TEST(Encryption, RandomBytesDiffer) {
  EXPECT_EQ(Encryption::RandomBytes(16).size(), 16u);
  EXPECT_NE(Encryption::RandomBytes(16), Encryption::RandomBytes(16));
}
