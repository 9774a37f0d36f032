// Bytes: packing, digests, ciphers, identifiers, addresses.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

std::string gzip(std::string_view bytes);
std::optional<std::string> gunzip(std::string_view bytes, std::size_t sizeLimit = SIZE_MAX); // none when damaged or longer

std::string hex(std::string_view bytes); // lower case
std::string md5(std::string_view bytes); // 16 bytes

struct AesKey {              // AES-256-CBC with PKCS#7 padding
    std::string key, vector; // 32 and 16 bytes
    std::string encrypt(std::string_view text) const;
    std::optional<std::string> decrypt(std::string_view bytes) const; // none when damaged or made with another key
};

std::string strongRandom(std::size_t bytes);
std::string newIdentifier(); // as 3f2b8c1e-5a4d-4e0f-9b7a-1c2d3e4f5a6b; no two are alike

std::string escapeUrl(std::string_view text); // all but letters, digits and -_.~
std::string unescapeUrl(std::string_view text);
