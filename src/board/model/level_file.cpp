/*
 * Turns level JSON into values for play and back. LevelContainerVO keeps the document as text:
 * data() parses it into a new LevelVO, whose json methods pass irregular fields to the converters
 * here, and setData writes a LevelVO over the text. The number and flag converters fall back to 0
 * or false, whereas a fault reported by readJson yields no level at all.
 */
#include "board/model/level_file.h"

#include "engine/names.h"
#include "engine/services.h"

#include <algorithm>
#include <charconv>
#include <limits>

void FloatToIntConverter::read(const JsonValue& from, int& into) {
    std::string_view text = from.kind() == JsonKind::NONE ? "" : from.text();
    while (!text.empty() && text.front() == ' ') text.remove_prefix(1);
    while (!text.empty() && text.back() == ' ') text.remove_suffix(1);
    if (text.starts_with('+')) text.remove_prefix(1);

    float number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    // The bound is 2^31, taken from int's minimum because int's maximum has no exact float. So
    // -2147483648 converts, while 2147483648, infinity and NaN give 0 instead of an undefined
    // cast.
    constexpr float LIMIT = -static_cast<float>(std::numeric_limits<int>::min());
    const bool isNumber = error == std::errc{} && end == text.data() + text.size();
    into = isNumber && number >= -LIMIT && number < LIMIT ? static_cast<int>(number) : 0;
}

void BoolToIntConverter::read(const JsonValue& from, bool& into) {
    switch (from.kind()) {
    case JsonKind::FLAG: into = from.text() == "true"; break;
    case JsonKind::NUMBER: {
        double number = 0;
        into = from.number(number) && number == 1;
        break;
    }
    // The text "true" gives false; only a JSON flag may be spelled that way.
    case JsonKind::TEXT: into = from.text() == "1" || from.text() == "True"; break;
    default: into = false;
    }
}

void WallsConverter::read(const JsonValue& from, Walls& into) {
    std::uint8_t bits = into.value();
    from.read(bits);
    into = Walls(bits);
}

void WallsConverter::readSides(const JsonValue& from, Walls& into) {
    if (from.kind() != JsonKind::RECORD) return;
    for (const JsonValue& entry : from) {
        const auto side = valueOf<Directions>(entry.key());
        // Sides set before an unknown name keep their new values; later ones aren't read.
        if (!side) return entry.fault("a wall stands on the LEFT, RIGHT, UP or DOWN side");
        into.set(*side, entry.as<bool>());
    }
}

std::shared_ptr<LevelVO> LevelContainerVO::data() const {
    // An absent document gives no level and, unlike a faulty one, no log entry.
    if (rawData.text.empty() || rawData.text == "null") return nullptr;
    auto read = std::make_shared<LevelVO>();
    if (const auto fault = readJson(rawData.text, *read)) {
        engine().log.error("Level " + std::to_string(level) + " can't be read: line " + std::to_string(fault->line) + ", " +
                           fault->text);
        return nullptr;
    }
    read->colorLimit = std::min(read->colorLimit, static_cast<int>(GemColors::MULTICOLOR) - 1); // there are no more
    return read;
}

void LevelContainerVO::setData(const LevelVO& level) { rawData.text = writeJson(level); }
