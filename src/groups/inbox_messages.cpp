/*
 * Reads inbox messages from raw JSON and keeps them in one file between runs. load() takes the
 * file as a list of raw elements and sends it through readInboxMessages(), so a bad element costs
 * only itself, while a file that isn't a readable list is put aside whole. save() writes the
 * messages as a plain list without their map keys, since each message carries its id and load()
 * builds the map from that.
 */
#include "groups/inbox_messages.h"

#include "core/file_encryption.h"
#include "core/time_utils.h"
#include "engine/services.h"
#include "engine/text.h"

#include <optional>

namespace {

bool isKnown(std::int64_t type) {
    return type == static_cast<int>(InboxMessageTypes::GLOBAL_MESSAGE) ||
           type == static_cast<int>(InboxMessageTypes::GROUP_LIVES_REWARD);
}

std::optional<InboxMessage> readMessage(const std::string& text) {
    const JsonDocument document(text);
    const auto type = document.root().find("type"), content = document.root().find("content");
    if (!type) return std::nullopt;
    // The type is checked before the message is read, so a number such as 2 never gets into the
    // enum.
    std::int64_t number = 0;
    if (!type->number(number) || !isKnown(number)) {
        engine().log.error(concat("Try to deserialize unknown inbox message with type : ", type->text(),
                                  " Plase add inbox deserializer to InboxConverter"));
        return std::nullopt;
    }
    InboxMessage message;
    document.root().read(message);
    // The fault is asked for after read(), because a member of the wrong kind may show up only
    // there. Content that is a bare string or number is refused too.
    const bool isWhole = !document.fault() && !message.id.empty() && content && content->kind() == JsonKind::RECORD;
    if (isWhole) return message;
    engine().log.error(
        concat("An inbox message can't be read: ", document.fault() ? document.fault()->text : "it lacks its id or content"));
    return std::nullopt;
}

}

std::vector<InboxMessage> readInboxMessages(const std::vector<RawJson>& list) {
    std::vector<InboxMessage> messages;
    for (const RawJson& element : list)
        if (auto message = readMessage(element.text)) messages.push_back(std::move(*message));
    return messages;
}

InboxMessagesStorage::InboxMessagesStorage(std::string_view fileName, const IFileEncryption& fileSecurity)
    : dataPath(concat(engine().files.dataFolder, '/', fileName)), fileSecurity(fileSecurity) {}

void InboxMessagesStorage::load() {
    if (!engine().files.has(dataPath)) return;
    std::vector<RawJson> list;
    const auto text = readTextFile(dataPath, fileSecurity);
    if (text && !readJson(*text, list)) {
        // Messages go in by id, so of two elements with the same id the later one stays.
        for (InboxMessage& message : readInboxMessages(list)) addMessage(std::move(message));
        return;
    }
    const std::string aside = concat(dataPath, ".damaged-", TimeUtils::getUnixTimestamp());
    engine().log.error(concat("can't read [", dataPath, "]; it is kept as [", aside, "]"));
    // Without this move the next save() would overwrite the damaged file.
    engine().files.move(dataPath, aside);
}

void InboxMessagesStorage::save() {
    std::vector<InboxMessage> list;
    for (const auto& [id, message] : messages) list.push_back(message);
    writeTextFile(dataPath, writeJson(list), fileSecurity);
}
