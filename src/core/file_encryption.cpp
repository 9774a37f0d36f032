/*
 * Reads and writes whole text files, passing them through the given encryption when its NEED_CRYPT
 * is set. Without it the bytes go through unchanged.
 */
#include "core/file_encryption.h"
#include "core/build_settings.h"
#include "engine/fail.h"
#include "engine/services.h"
#include "engine/text.h"

AESFileEncryption::AESFileEncryption(std::string key) : aes{std::move(key), Env::FILE_VECTOR} {}

std::string AESFileEncryption::encrypt(std::string_view text) const {
    if (text.empty()) fail("[AESFileEncryption] plainText is missing");
    return aes.encrypt(text);
}

std::optional<std::string> AESFileEncryption::decrypt(std::string_view crypted) const {
    if (crypted.empty()) fail("[AESFileEncryption] cipherText is missing");
    return aes.decrypt(crypted);
}

std::optional<std::string> readTextFile(const std::string& path, const IFileEncryption& fileSecurity) {
    auto bytes = engine().files.read(path);
    // A file that could not be read gives nothing here, without the message about decryption.
    if (!bytes || !fileSecurity.NEED_CRYPT) return bytes;
    // decrypt() fails on empty input, so an empty file is sorted out first and reported as
    // unreadable.
    auto text = bytes->empty() ? std::nullopt : fileSecurity.decrypt(*bytes);
    if (!text) engine().log.error(concat("can't decrypt [", path, "]"));
    return text;
}

void writeTextFile(const std::string& path, std::string_view text, const IFileEncryption& fileSecurity) {
    // With encryption on, an empty text ends in fail() before the file is touched.
    engine().files.write(path, fileSecurity.NEED_CRYPT ? fileSecurity.encrypt(text) : std::string(text));
}
