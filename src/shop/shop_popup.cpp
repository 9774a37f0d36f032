/*
 * Adds the spinner to the fields that BasePopup describes.
 */
#include "shop/shop_popup.h"

#include "engine/templates.h"

void ShopPopup::describe(Description<ShopPopup>& d) { d.is<BasePopup>().fields<&ShopPopup::spinner>(); }
