#pragma once

#include "core/app_services.h"
#include "engine/binary.h"

class AESFileEncryption : public IFileEncryption {
public:
    explicit AESFileEncryption(std::string key);               // 32 bytes
    std::string encrypt(std::string_view text) const override; // neither may be given nothing
    std::optional<std::string> decrypt(std::string_view crypted) const override;

private:
    AesKey aes;
};

// A text in a file that is encrypted or not, as the switch says. It is replaced as a whole or not at all; one that can't
// be read is reported and counts as missing.
std::optional<std::string> readTextFile(const std::string& path, const IFileEncryption& fileSecurity);
void writeTextFile(const std::string& path, std::string_view text, const IFileEncryption& fileSecurity);
