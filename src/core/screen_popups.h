#pragma once

#include <string_view>

struct ProductData;

// What the session asks of the popup manager of a scene.
class IScreenPopups {
public:
    virtual ~IScreenPopups() = default;
    virtual void setupLoadingScreen(bool state) = 0;
    virtual void showNoInternetConnection() = 0;
    virtual void showErrorPopup(std::string_view errorText, const ProductData* productData) = 0;
};
