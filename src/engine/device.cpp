#include "binary.h"
#include "desktop.h"

#include <algorithm>
#include <array>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <sys/utsname.h>
#include <thread>
#include <unistd.h>

namespace {

constexpr std::pair<std::string_view, std::string_view> LANGUAGES[] = {
    {"af", "Afrikaans"},
    {"ar", "Arabic"},
    {"be", "Belarusian"},
    {"bg", "Bulgarian"},
    {"ca", "Catalan"},
    {"cs", "Czech"},
    {"da", "Danish"},
    {"de", "German"},
    {"el", "Greek"},
    {"en", "English"},
    {"es", "Spanish"},
    {"et", "Estonian"},
    {"eu", "Basque"},
    {"fi", "Finnish"},
    {"fo", "Faroese"},
    {"fr", "French"},
    {"he", "Hebrew"},
    {"hr", "SerboCroatian"},
    {"hu", "Hungarian"},
    {"id", "Indonesian"},
    {"is", "Icelandic"},
    {"it", "Italian"},
    {"ja", "Japanese"},
    {"ko", "Korean"},
    {"lt", "Lithuanian"},
    {"lv", "Latvian"},
    {"nb", "Norwegian"},
    {"nl", "Dutch"},
    {"nn", "Norwegian"},
    {"no", "Norwegian"},
    {"pl", "Polish"},
    {"pt", "Portuguese"},
    {"ro", "Romanian"},
    {"ru", "Russian"},
    {"sk", "Slovak"},
    {"sl", "Slovenian"},
    {"sr", "SerboCroatian"},
    {"sv", "Swedish"},
    {"th", "Thai"},
    {"tr", "Turkish"},
    {"uk", "Ukrainian"},
    {"vi", "Vietnamese"},
    {"zh", "Chinese"},
    {"zh_CN", "ChineseSimplified"},
    {"zh_SG", "ChineseSimplified"},
    {"zh_HK", "ChineseTraditional"},
    {"zh_TW", "ChineseTraditional"},
};

std::string firstLine(const char* path) {
    std::ifstream file(path);
    std::string line;
    std::getline(file, line);
    return line;
}

// The value of the first line that begins with the name, as in "model name : Some processor" or "MemTotal: 16384 kB".
std::string valueIn(const char* path, std::string_view name, char separator) {
    std::ifstream file(path);
    for (std::string line; std::getline(file, line);) {
        if (!line.starts_with(name)) continue;
        const std::size_t value = line.find_first_not_of(" \t\"", line.find(separator) + 1);
        if (value == std::string::npos) return {};
        return line.substr(value, line.find_last_not_of(" \t\"") + 1 - value);
    }
    return {};
}

std::string localeOfUser() {
    for (const char* name : {"LC_ALL", "LC_MESSAGES", "LANG"})
        if (const char* value = std::getenv(name); value && *value) {
            const std::string_view locale = value;
            return std::string(locale.substr(0, locale.find_first_of(".@")));
        }
    return "en_US";
}

std::string languageOf(const std::string& locale) {
    for (const std::string& code : {locale, locale.substr(0, locale.find('_'))})
        for (const auto& [known, name] : LANGUAGES)
            if (known == code) return std::string(name);
    return locale == "C" || locale == "POSIX" ? "English" : "Unknown";
}

// The same for every run of this user on this machine, without telling anyone the machine's own number.
std::string identifierOfUser(Files& files) {
    if (const std::string machine = firstLine("/etc/machine-id"); !machine.empty())
        return hex(md5("lantern-lane " + machine + " " + std::to_string(getuid())));
    const std::string path = files.dataFolder + "/device";
    if (const auto known = files.read(path); known && !known->empty()) return *known;
    const std::string fresh = newIdentifier();
    files.write(path, fresh);
    return fresh;
}

}

std::string identifierFor(const std::string& dataFolder) {
    std::string machine = firstLine("/etc/machine-id");
    if (utsname system{}; machine.empty() && uname(&system) == 0) machine = system.nodename;
    std::error_code error;
    const std::filesystem::path whole = std::filesystem::absolute(dataFolder, error); // also before it exists
    std::filesystem::path folder = std::filesystem::weakly_canonical(whole, error);
    if (!folder.has_filename()) folder = folder.parent_path(); // "new/" keeps its slash until it exists
    return hex(md5("lantern-lane " + machine + " " + std::to_string(getuid()) + " " + folder.string()));
}

Device desktopDevice(Files& files) {
    Device device;
    device.id = identifierOfUser(files);
    device.model = firstLine("/sys/class/dmi/id/product_name");
    if (device.model.empty()) device.model = "Desktop computer";
    utsname system{};
    uname(&system);
    device.name = system.nodename;
    device.kind = "Desktop";
    device.system = valueIn("/etc/os-release", "PRETTY_NAME", '=') + " (" + system.sysname + " " + system.release + ")";
    device.systemFamily = "Linux";
    device.locale = localeOfUser();
    device.language = languageOf(device.locale);
    device.processor = valueIn("/proc/cpuinfo", "model name", ':');
    device.processorCount = std::max(1u, std::thread::hardware_concurrency());
    device.processorFrequency = std::atoi(valueIn("/proc/cpuinfo", "cpu MHz", ':').c_str());
    device.memory = std::atoi(valueIn("/proc/meminfo", "MemTotal", ':').c_str()) / 1024;
    return device;
}
