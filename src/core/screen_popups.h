#pragma once

#include <functional>
#include <string_view>

class PlayerData;
struct ProductData;

// What the session asks of the popup manager of a scene.
class IScreenPopups {
public:
    virtual ~IScreenPopups() = default;
    virtual bool isAnyOpen() const = 0; // or still leaving
    virtual void setupLoadingScreen(bool state) = 0;
    virtual void showNoInternetConnection() = 0;
    virtual void showErrorPopup(std::string_view errorText, const ProductData* productData) = 0;
    virtual void showMandatoryUpdate() = 0;
    // False: the scene has no such popup, and nobody will answer.
    virtual bool startProgressSelection(const PlayerData& localData, const PlayerData& remoteData,
                                        std::function<void(bool isRemoteSelected)> onProgressSelected) = 0;
};
