/*
 * Fills in what tracking knows about the device and where it is. initialize() copies the engine's
 * device data and derives a first country from the system language; setPlace() later replaces that
 * country with the one from a location reply. The order matters: calling initialize() after
 * setPlace() would bring the country from the language back. Until setPlace() is called,
 * countryCode says more about the language than about the place.
 */
#include "net/tracking_device_info.h"
#include "engine/services.h"

#include <algorithm>
#include <iterator>

namespace {

// As the tracking server has known them from the start; not every code is the language's own country.
constexpr std::pair<std::string_view, std::string_view> COUTRY_CODES[] = {{"Afrikaans", "ZA"},
                                                                          {"Arabic", "SA"},
                                                                          {"Basque", "US"},
                                                                          {"Belarusian", "BY"},
                                                                          {"Bulgarian", "BJ"},
                                                                          {"Catalan", "ES"},
                                                                          {"Chinese", "CN"},
                                                                          {"Czech", "HK"},
                                                                          {"Danish", "DK"},
                                                                          {"Dutch", "BE"},
                                                                          {"English", "US"},
                                                                          {"Estonian", "EE"},
                                                                          {"Faroese", "FU"},
                                                                          {"Finnish", "FI"},
                                                                          {"French", "FR"},
                                                                          {"German", "DE"},
                                                                          {"Greek", "JR"},
                                                                          {"Hebrew", "IL"},
                                                                          {"Hungarian", "HU"},
                                                                          {"Icelandic", "IS"},
                                                                          {"Indonesian", "ID"},
                                                                          {"Italian", "IT"},
                                                                          {"Japanese", "JP"},
                                                                          {"Korean", "KR"},
                                                                          {"Latvian", "LV"},
                                                                          {"Lithuanian", "LT"},
                                                                          {"Norwegian", "NO"},
                                                                          {"Polish", "PL"},
                                                                          {"Portuguese", "PT"},
                                                                          {"Romanian", "RO"},
                                                                          {"Russian", "RU"},
                                                                          {"SerboCroatian", "SP"},
                                                                          {"Slovak", "SK"},
                                                                          {"Slovenian", "SI"},
                                                                          {"Spanish", "ES"},
                                                                          {"Swedish", "SE"},
                                                                          {"Thai", "TH"},
                                                                          {"Turkish", "TR"},
                                                                          {"Ukrainian", "UA"},
                                                                          {"Vietnamese", "VN"},
                                                                          {"ChineseSimplified", "CN"},
                                                                          {"ChineseTraditional", "CN"}};
// Stands in for the country when the language isn't in the table.
constexpr std::string_view UNKNOWN_COUNTRY = "ZZ";
// 3600 seconds of 10,000,000 ticks each, so a tick is 100 nanoseconds.
constexpr std::int64_t TICKS_IN_HOUR = 36'000'000'000;

}

// The name must match an entry exactly, capitals included: "German" gives "DE", "german" gives
// "ZZ". The result points to constant text in this program, so it stays valid and nobody has to
// free it.
std::string_view TrackingDeviceInfo::ToCountryCode(std::string_view language) {
    // Compares only the first half of each pair and stops at the first match, so a language listed
    // twice would get its earlier code.
    const auto* known = std::ranges::find(COUTRY_CODES, language, [](const auto& entry) { return entry.first; });
    // The end has to be ruled out first, since there is no entry to read there.
    return known == std::end(COUTRY_CODES) ? UNKNOWN_COUNTRY : known->second;
}

// Everything is copied at this moment; a language or time zone changed later shows up only after
// another call. City, timeZone, ip and netUpdate aren't touched here.
void TrackingDeviceInfo::initialize(std::string deviceId) {
    const Device& device = engine().device;
    // The id comes from the caller, unlike the rest, which is read from the engine.
    id = std::move(deviceId);
    deviceModel = device.model, deviceName = device.name, deviceType = device.kind;
    graphicsDeviceID = device.graphicsId, graphicsDeviceName = device.graphics;
    graphicsMemorySize = device.graphicsMemory, maxTextureSize = device.largestTexture;
    operatingSystem = device.system, operatingSystemFamily = device.systemFamily;
    processorCount = device.processorCount, processorFrequency = device.processorFrequency, processorType = device.processor;
    systemMemorySize = device.memory;
    systemLanguage = device.language;
    // Only a first guess: a phone set to French gives "FR" wherever it is.
    countryCode = ToCountryCode(device.language);
    // Whole hours only, cut towards zero: an offset of five and a half hours is 198,000,000,000
    // ticks and gives 5, and minus three and a half gives -3.
    timeOffset = static_cast<int>(engine().clock.localOffset() / TICKS_IN_HOUR);
    platform = "Android";
}

// Takes the place as it was reported, without checking for empty fields; an empty country code
// would replace the guess as well. timeOffset stays as the device's clock gave it, so it can
// differ from timeZone.
void TrackingDeviceInfo::setPlace(const GeoData& place) {
    countryCode = place.countryCode, city = place.city, timeZone = place.timezone, ip = place.query;
    // Stays true from here on, as initialize() doesn't reset it.
    netUpdate = true;
}
