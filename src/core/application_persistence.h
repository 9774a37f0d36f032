// Values by name in one JSON file of the player's data, written whenever the app is paused, or sooner where it matters.
#pragma once

#include "core/file_encryption.h"
#include "engine/json.h"
#include "engine/ordered_map.h"
#include "engine/services.h"
#include "engine/text.h"

template <class T> class ApplicationPersistence : public Tracked {
public:
    ApplicationPersistence(std::string_view filename, IApplicationActions& applicationActions,
                           const IFileEncryption& fileSecurity)
        : dataPath(concat(engine().files.dataFolder, '/', filename)), fileSecurity(fileSecurity) {
        load();
        applicationActions.onPause.add(this, &ApplicationPersistence::save);
    }

    T getValue(std::string_view key) const { // an empty one when there is none
        const T* value = storage.find(key);
        return value ? *value : T{};
    }
    void setValue(std::string_view key, T value) { storage[std::string(key)] = std::move(value); }
    void remove(std::string_view key) { storage.remove(key); }
    void save() { writeTextFile(dataPath, writeJson(storage), fileSecurity); }

private:
    void load() {
        const auto text = readTextFile(dataPath, fileSecurity);
        const auto fault = text ? readJson(*text, storage) : std::nullopt;
        if (!fault) return;
        engine().log.error(concat("can't read [", dataPath, "]. Reason : ", fault->text));
        storage.clear();
    }

    OrderedMap<std::string, T> storage;
    std::string dataPath;
    const IFileEncryption& fileSecurity;
};
