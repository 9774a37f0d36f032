// "shop" in the data behind the screens: the packs, the first four of them two to a row.
#pragma once

#include "ui/popups/reward_context.h"

class ShopManager;
struct ProductData;
struct RewardItem;

class ShopItemContext : public DataContext {
public:
    ShopItemContext(const ProductData& pack, const RewardItem& reward, std::string_view type);
    Bindable<std::string> header{*this, "header"}, type{*this, "type"}, price{*this, "price"};
    Bindable<int> icon{*this, "icon"}, coins{*this, "coins"};
    Bindable<const Picture*> picture{*this, "picture"}; // of its icon
};

class ShopTwoItemsContext : public DataContext {
public:
    ShopTwoItemsContext(std::shared_ptr<ShopItemContext> first, std::shared_ptr<ShopItemContext> second); // or only the first
    Bindable<std::string> type{*this, "type"};
    Bindable<bool> hasItem2{*this, "hasItem2"};
};

class ShopContext : public DataContext {
public:
    explicit ShopContext(const ShopManager& shop);
    const std::shared_ptr<ObservableList> items = std::make_shared<ObservableList>(); // rows
};
