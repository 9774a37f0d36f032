// The commands of the game and what the server does for each. A request is right when it is, letter by letter, what the
// record of its command would write: so a member that is missing, odd or out of order shows at once.
#pragma once

#include "server/accounts.h"
#include "server/groups.h"
#include "server/library.h"
#include "server/settings.h"
#include "server/tracks.h"

#include "core/status_code.h"
#include "engine/json.h"

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>

namespace server {

struct World { // all that the server knows; a copy can be put back
    std::int64_t now = 0;
    ServerSettings settings;
    Accounts accounts;
    Library library;
    Groups groups;
    Inboxes inboxes;
    Tracks tracks;
};

using ClientServerAPICodes::StatusCode;

struct Reply {
    StatusCode status_code = StatusCode::SUCCESS;
    RawJson data;
    Reply(StatusCode status) : status_code(status) {}
    template <JsonRecord Data>
    Reply(Data data, StatusCode status = StatusCode::SUCCESS) : status_code(status), data{writeJson(data)} {}
    template <class J> void json(J& j) { j("status_code", status_code), j("data", data, OMIT_EMPTY); }
};

struct FromDevice { // the request of several commands
    std::string deviceId;
    template <class J> void json(J& j) { j("deviceId", deviceId); }
};
struct Nothing { // a record without members
    template <class J> void json(J&) {}
};
struct WholeRecord { // a member that may be any record, kept as it was written
    static void read(const JsonValue& from, RawJson& into) {
        if (from.kind() == JsonKind::RECORD) into.text = from.source();
    }
    static void write(JsonWriter& to, const RawJson& value) { to.raw(value.text); }
};

class Rules {
public:
    Rules();
    bool has(std::string_view path) const { return rules.contains(path); }
    std::string formOf(std::string_view path) const { return rules.find(path)->second.form; } // as an empty request
    // The body of the reply; none: the request has another form.
    std::optional<std::string> answer(std::string_view path, World& world, const std::string& data) const {
        return rules.find(path)->second.answer(world, data);
    }

private:
    struct Rule {
        std::string form;
        std::function<std::optional<std::string>(World&, const std::string& data)> answer;
    };
    template <class Answer, class Asked> void add(std::string path, Answer (*answer)(World&, const Asked&)) {
        const auto read = [answer](World& world, const std::string& data) -> std::optional<std::string> {
            Asked asked;
            if (readJson(data, asked) || writeJson(asked) != data) return {};
            if constexpr (requires { asked.isWhole(); })
                if (!asked.isWhole()) return {};
            return writeJson(answer(world, asked));
        };
        rules[std::move(path)] = {writeJson(Asked{}), read};
    }
    void addAccounts();
    void addLibrary();
    void addGroups();
    void addTracks();
    std::map<std::string, Rule, std::less<>> rules;
};

}
