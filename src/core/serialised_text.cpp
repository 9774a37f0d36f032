/*
 * Frames a text with a fixed header, its length and an end byte, and takes it out again only if
 * all three fit.
 */
#include "core/serialised_text.h"

#include <cstdint>

using namespace std::string_view_literals;

namespace {

// The header of the stream (1, -1, version 1.0), then a text as its object 1.
constexpr std::string_view START = "\0\1\0\0\0\xff\xff\xff\xff\1\0\0\0\0\0\0\0\6\1\0\0\0"sv;
constexpr char END = 11;

}

std::string wrapText(std::string_view text) {
    std::string bytes(START);
    std::size_t length = text.size(); // seven bits a byte, the lowest first
    // The top bit says that another byte follows: 300 becomes 0xAC, 0x02.
    for (; length > 0x7f; length >>= 7) bytes += static_cast<char>((length & 0x7f) | 0x80);
    bytes += static_cast<char>(length);
    bytes += text;
    bytes += END;
    return bytes;
}

std::optional<std::string> unwrapText(std::string_view bytes) {
    if (!bytes.starts_with(START)) return std::nullopt;
    bytes.remove_prefix(START.size());

    std::uint64_t length = 0;
    for (int shift = 0;; shift += 7) {
        // Five length bytes at most, with shifts from 0 to 28.
        if (bytes.empty() || shift > 28) return std::nullopt;
        const auto byte = static_cast<std::uint8_t>(bytes.front());
        bytes.remove_prefix(1);
        length |= std::uint64_t{byte & 0x7fu} << shift;
        if (byte < 0x80) break;
    }
    // The one extra byte is END. Checking the size first also ensures that back() has a byte to
    // read.
    if (bytes.size() != length + 1 || bytes.back() != END) return std::nullopt;
    return std::string(bytes.substr(0, length));
}
