/*
 * Keeps one time stamp in a file that passes through the given encryption: it is loaded on
 * construction, with the stamp among the resources as the fallback, and written when the
 * application pauses or save is called.
 */
#include "core/timestamp_holder.h"
#include "core/file_encryption.h"
#include "engine/json.h"
#include "engine/resources.h"
#include "engine/services.h"
#include "engine/text.h"

#include <charconv>

namespace {
constexpr std::string_view EMBEDDED_TIMESTAMP = "Data/Levels/timestamp";
}

TimestampHolder::TimestampHolder(IApplicationActions& applicationActions, std::string fullFilename,
                                 const IFileEncryption& fileSecurity)
    : filename(std::move(fullFilename)), fileSecurity(fileSecurity) {
    load();
    applicationActions.onPause.add(this, &TimestampHolder::save);
}

void TimestampHolder::load() {
    if (const auto text = readTextFile(filename, fileSecurity)) {
        const auto fault = readJson(*text, timestamp);
        if (!fault) return;
        engine().log.error(concat("can't read [", filename, "]. Reason : ", fault->text));
    }
    engine().log.info("Using local timestamp to download levels");
    // from_chars leaves the number alone if the text does not begin with one, so 0 remains then,
    // as it does without the resource.
    timestamp = 0;
    if (const auto text = resources::text(EMBEDDED_TIMESTAMP))
        std::from_chars(text->data(), text->data() + text->size(), timestamp);
}

void TimestampHolder::save() { writeTextFile(filename, writeJson(timestamp), fileSecurity); }
