// The device as the tracking server knows it, with the place that a public service finds by its address.
#pragma once

#include <string>

struct GeoData { // the service's reply
    static constexpr const char* SuccessResult = "success";
    std::string status, countryCode, city, timezone, query; // query: the address it saw
    template <class J> void json(J& j) {
        j("status", status), j("countryCode", countryCode), j("city", city), j("timezone", timezone), j("query", query);
    }
};

struct TrackingDeviceInfo {
    std::string id, deviceModel, deviceName, deviceType;
    int graphicsDeviceID = 0;
    std::string graphicsDeviceName;
    int graphicsMemorySize = 0, maxTextureSize = 0; // megabytes; pixels
    std::string operatingSystem, operatingSystemFamily;
    int processorCount = 0, processorFrequency = 0; // MHz
    std::string processorType;
    int systemMemorySize = 0; // megabytes
    std::string systemLanguage, countryCode, city, timeZone, ip, platform;
    int timeOffset = 0;     // whole hours that local time is ahead
    bool netUpdate = false; // the place has been found once

    void initialize(std::string deviceId); // the place found earlier stays, but for its country
    void setPlace(const GeoData& place);
    static std::string_view ToCountryCode(std::string_view language);

    template <class J> void json(J& j) {
        j("id", id), j("operatingSystem", operatingSystem), j("platform", platform), j("netUpdate", netUpdate);
        describe(j);
    }
    template <class J> void describe(J& j) { // what its event holds too
        j("deviceModel", deviceModel), j("deviceName", deviceName), j("deviceType", deviceType);
        j("graphicsDeviceID", graphicsDeviceID), j("graphicsDeviceName", graphicsDeviceName);
        j("graphicsMemorySize", graphicsMemorySize), j("maxTextureSize", maxTextureSize);
        j("operatingSystemFamily", operatingSystemFamily), j("processorCount", processorCount);
        j("processorFrequency", processorFrequency), j("processorType", processorType);
        j("systemMemorySize", systemMemorySize), j("systemLanguage", systemLanguage), j("city", city), j("timeZone", timeZone);
        j("ip", ip), j("timeOffset", timeOffset), j("countryCode", countryCode);
    }
};
