#include "app/registration.h"

#include "engine/templates.h"
#include "shop/shop_popup.h"

void registerShop() { registerComponent<ShopPopup>("ShopPopup"); }
