// Packs files so that the game can read them piece by piece: x.ttf becomes x.ttf.zst.
//
//     pack FILE...

#include "files.h"

#include "engine/packed_file.h"

#include <zstd.h>

#include <algorithm>
#include <exception>
#include <filesystem>
#include <iostream>

int main(int count, char** files) {
    constexpr int EFFORT = 19; // it reads as fast as with less
    try {
        for (int i = 1; i < count; ++i) {
            const std::string name = files[i], bytes = readFile(name);
            std::string packed, piece(ZSTD_compressBound(PackedFile::PIECE), '\0');
            for (std::size_t from = 0; from < bytes.size(); from += PackedFile::PIECE) {
                const std::size_t size = std::min(PackedFile::PIECE, bytes.size() - from);
                packed.append(piece, 0, ZSTD_compress(piece.data(), piece.size(), &bytes[from], size, EFFORT));
            }
            writeFile(name + ".zst", packed);
            std::filesystem::remove(name);
        }
    } catch (const std::exception& error) {
        std::cerr << error.what() << '\n';
        return 1;
    }
}
