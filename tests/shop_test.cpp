// What the shop shows, and that every coin comes exactly once.
#include "core/booster_rules.h"
#include "core/config_provider.h"
#include "core/economy_config.h"
#include "core/shop_configs.h"
#include "engine/resources.h"
#include "engine/text.h"
#include "parts.h"
#include "played_server.h"
#include "shop/offer_rules.h"
#include "shop/pack_contents.h"
#include "shop/shop_context.h"
#include "shop/shop_manager.h"
#include "shop/shop_popup.h"
#include "shop/timed_offer.h"
#include "started_game.h"
#include "ui/popups/small_popups.h"
#include "ui/wallet/more_lives_popup.h"

namespace {

struct SlowStore : IStore { // answers when it is told to
    std::function<void(const Listings&)> listed;
    std::function<void(const Payment&)> paid;
    std::function<void(const std::string&)> refused;
    void list(std::function<void(const Listings&)> call) override { listed = std::move(call); }
    void pay(const std::string&, float, std::function<void(const Payment&)> onPaid,
             std::function<void(const std::string&)> onRefused) override {
        paid = std::move(onPaid), refused = std::move(onRefused);
    }
};

class ShopTest : public StartedGame {
protected:
    void enterAt(int level) {
        player().currentLevel = level;
        enter("TransitionScene", 2);
    }
    static std::string message() { return isShown<ErrorPopup>() ? part<ErrorPopup>().description->text : "none"; }

    PlayedServer server{app.http};
};

template <class Document> Document reread(const Document& written) {
    Document read;
    readJson(writeJson(written), read);
    return read;
}

std::string rowsOf(const ShopContext& shop) { // "small 1 2, big 3"
    std::string all;
    for (const auto& row : *shop.items) {
        const auto header = [&](const char* path) {
            return concat(' ', *row->getContextByPath(path).get<std::string>("header"));
        };
        const std::string& type = *row->get<std::string>("type");
        all += concat(all.empty() ? "" : ", ", type, header(type == "big" ? "header" : "item1.header"));
        if (type == "small" && *row->get<bool>("hasItem2")) all += header("item2.header");
    }
    return all;
}

}

TEST_F(ShopTest, FourPacksShareTheirRows) {
    const struct {
        std::vector<int> orders;
        const char* rows;
    } CASES[] = {
        {{1, 2, 3, 4, 5, 6, 7}, "small 1 2, small 3 4, big 5, big 6, big 7"},
        {{1, 2, 3, 4, 5}, "small 1 2, small 3 4, big 5"},
        {{1, 2, 3}, "small 1 2, small 3"},
        {{2, 1, 1}, "small 2 3, small 1"},
        {{}, ""},
    };
    for (const auto& [orders, rows] : CASES) {
        Products products;
        for (std::size_t i = 0; i < orders.size(); ++i) {
            const std::string name = std::to_string(i + 1);
            products[name] = {.productId = name,
                              .rewardId = 101,
                              .order = orders[i],
                              .visible = false,
                              .description = name,
                              .iconId = 1,
                              .productType = GameProductType::SHOP_ITEM};
        }
        products["offer"] = {.rewardId = 201, .productType = GameProductType::STARTER_PACK};
        products["broken"] = {.rewardId = 999, .productType = GameProductType::SHOP_ITEM};
        const ShopManager shop(products, nullptr);
        EXPECT_EQ(rowsOf(ShopContext(shop)), rows);
    }
}

TEST_F(ShopTest, AnUnknownIconIsTheFirstOne) {
    const ShopItemContext tile({.iconId = 13}, {}, "small");
    EXPECT_EQ(*tile.icon, 1);
    EXPECT_EQ(std::ranges::count(app.log.lines, "Shop icon is not available. Icon id: 13", &ScriptedLog::Line::text), 1);
}

TEST_F(ShopTest, APackTellsAllThatItHolds) {
    const RewardItem pack{.id = 1, .name = {}, .freeCoins = 500, .paidCoins = 2000, .preLevelBooster1 = 5};
    for (const auto& [minutes, time] : {std::pair(45, "45 min"), {180, "3 h"}, {96, "1:36 h"}, {605, "10:05 h"}}) {
        RewardItem held = pack;
        held.unlimitedLivesfor = minutes;
        std::string all;
        const auto rows = packContents(held);
        for (const auto& row : *rows)
            all += concat(*row->get<std::string>("prefixString"), *row->get<int>("count"), *row->get<std::string>("measureUnit"),
                          ", ");
        EXPECT_EQ(all, concat("2500, x5, ", time, ", "));
        EXPECT_EQ(besideCoins(held)->Count(), 2);
    }
}

TEST_F(ShopTest, EveryTileTellsWhatComesWithItsCoins) {
    RewardsConfig generous = *service<IConfigProvider>().getConfig<RewardsConfig>();
    ++generous.version;
    for (RewardItem& reward : generous.rewards) reward.preLevelBooster1 = reward.id;
    GameSession::destroyInstance();
    server.world.library.addDocument(writeJson(generous));
    start();
    enter("TransitionScene", 2);
    part<SimplePopupManager>().showPopup<ShopPopup>();
    wait(1);
    const auto texts = part<ShopPopup>().object().findAll<Text>();
    for (const ShopItem& pack : service<IConfigProvider>().getConfig<ShopConfig>()->items)
        EXPECT_EQ(std::ranges::count(texts, concat('x', pack.rewardId), &Text::text), 1) << pack.header;
}

TEST_F(ShopTest, EveryBoosterCanBeSoldAndGiven) {
    const auto check = []<class Type>(const PlayerBaseBoosters<Type>& boosters) {
        for (const Type type : VALUES<Type>) {
            SCOPED_TRACE(nameOf(type));
            const BoosterRules rules = rulesOf(type);
            EXPECT_TRUE(resources::picture(rules.picture) && resources::picture(rules.greyPicture));
            EXPECT_TRUE(boosters.getPriceByType(type) > 0 && boosters.getAddAmmountByType(type) > 0);
            RewardItem gift;
            gift.*rules.gift = 2;
            EXPECT_EQ(packContents(gift)->Count(), 1);
            EXPECT_EQ(times(gift, 3).*rules.gift, 6);
            EXPECT_EQ(reread(gift).*rules.gift, 2);
            InitialInventoryConfig owned;
            owned.*rules.initial = 2;
            EXPECT_EQ(reread(owned).*rules.initial, 2);
        }
    };
    check(PlayerPreGameBoosters()), check(PlayerInGameBoosters());
}

TEST_F(ShopTest, EveryPackCanBeSold) {
    const auto& configs = service<IConfigProvider>();
    for (const char* system : {"Linux", "iOS", "Android"}) {
        app.device.systemFamily = system;
        const auto products = gameProducts(configs);
        ASSERT_TRUE(products) << system;
        EXPECT_GE(configs.getConfig<ShopConfig>()->items.size(), 4u);
        EXPECT_EQ(products->size(), configs.getConfig<ShopConfig>()->items.size() + 2 * TIMED_OFFERS.size());
        ShopManager shop(*products, std::make_unique<ListedStore>());
        shop.initialize();
        for (const auto& [id, product] : shop.getProducts()) {
            EXPECT_TRUE(shop.isProductIdAvailable(id)) << id << " has no price in Data/Shop/listing";
            EXPECT_TRUE(configs.getConfig<RewardsConfig>()->getReward(product.rewardId)) << id;
        }
    }
}

TEST_F(ShopTest, APackComesOnceOrNotAtAll) {
    enterAt(2);
    auto rewards = std::make_shared<RewardsConfig>(*service<IConfigProvider>().getConfig<RewardsConfig>());
    rewards->rewards.push_back({.id = 1000, .name = {}, .paidCoins = 2500, .hammer = 1});
    service<IConfigProvider>().setConfig(rewards);
    Products products;
    products["sold"] = {.productId = "sold", .rewardId = 1000, .productType = GameProductType::SHOP_ITEM};
    products["empty"] = {.productId = "empty", .rewardId = 999, .productType = GameProductType::SHOP_ITEM};
    products["unlisted"] = {.productId = "unlisted", .rewardId = 1000};
    auto owned = std::make_unique<SlowStore>();
    SlowStore& store = *owned;
    ShopManager shop(products, std::move(owned));
    shop.initialize();
    EXPECT_FALSE(shop.isShopInitialized());
    const StoreListing listing{
        .price = {499, 2}, .priceText = "$4.99", .currency = "USD", .title = "T", .description = "D", .storeId = "S"};
    store.listed({{"sold", listing}, {"empty", listing}});
    ASSERT_TRUE(shop.isShopInitialized());

    const int before = coins(), hammers = player().inGameBoosters.getOverallCountByType(InGameBoosterTypes::HAMMER);
    int taken = 0;
    const auto take = [&](const char* id, float factor = 1) { shop.InitiatePurchase(id, [&] { ++taken; }, factor); };
    for (const char* id : {"empty", "unlisted", "unknown"}) {
        take(id);
        EXPECT_EQ(message(), "Purchase is unavailable.") << id;
        EXPECT_FALSE(isShown<LoadingScreen>());
    }
    take("sold", 2);
    EXPECT_TRUE(isShown<LoadingScreen>());
    store.refused("The card is lost.");
    EXPECT_EQ(message(), "The card is lost.");
    EXPECT_FALSE(isShown<LoadingScreen>());
    EXPECT_EQ(coins(), before);
    EXPECT_EQ(taken, 0);

    app.offers.events.clear();
    server.requests.clear();
    take("sold", 1.33f);
    scene::load("TransitionScene"); // what is paid for comes all the same
    wait(1);
    store.paid({"t1", "r1"});
    EXPECT_EQ(message(), "Purchase complete");
    EXPECT_EQ(player().coins.paidCoins(), 3325);
    EXPECT_EQ(coins(), before + 3325);
    EXPECT_EQ(player().inGameBoosters.getOverallCountByType(InGameBoosterTypes::HAMMER), hammers + 2);
    EXPECT_EQ(app.offers.events,
              (std::vector<std::string>{"converting shop coins=2500 hammer=1 sold=-1", "purchased sold 4.99 USD t1"}));
    EXPECT_EQ(app.social.purchases.back().at("localizedTitle"), "T");
    wait(.1f);
    ASSERT_FALSE(server.requests.empty());
    EXPECT_EQ(server.requests.back().command, "uploadUserData");

    take("sold");
    store.paid({"t2", "r2"});
    EXPECT_EQ(coins(), before + 3325 + 2500) << "an offer holds for one pack";
    EXPECT_EQ(taken, 2);
}

TEST_F(ShopTest, OnlyWhatTheStoreLastListedIsSold) {
    enterAt(2);
    auto owned = std::make_unique<SlowStore>();
    SlowStore& store = *owned;
    const Products products = *gameProducts(service<IConfigProvider>());
    const std::string id = products.begin()->first;
    ShopManager shop(products, std::move(owned));
    shop.initialize();
    store.listed({{id, {}}});
    int shown = 0;
    shop.onInitialized.add([&] { ++shown; });
    shop.replaceProducts(products);
    EXPECT_EQ(shown, 1) << "nobody pays for what a pack held before";
    shop.InitiatePurchase(id);
    ASSERT_TRUE(store.paid) << "newer documents close no shop while the store thinks";
    store.refused("No.");
    store.listed({});
    shop.InitiatePurchase(id);
    EXPECT_EQ(message(), "Purchase is unavailable.");
}

namespace {

struct Witness : ScriptedHttp, MemoryFiles, LocalOffers, LocalSocial, ScriptedServices { // of a purchase's steps
    std::vector<std::string> steps;
    std::vector<std::map<std::string, std::string>> disk; // as each step found it
    void saw(std::string_view step) {
        steps.emplace_back(step);
        disk.push_back(MemoryFiles::contents);
    }
    void send(Tracked& owner, HttpRequest request, std::function<void(HttpReply)> ended) override {
        if (request.address.ends_with("/uploadUserData")) saw("upload");
        ScriptedHttp::send(owner, std::move(request), std::move(ended));
    }
    void write(const std::string& path, std::string bytes) override {
        if (path.ends_with("/Player.json")) saw("profile is saved");
        if (path.ends_with("/LaPDfAlg.dat")) saw("balancing");
        MemoryFiles::write(path, std::move(bytes));
    }
    void finish() override { saw("disk has it"); }
    void converting(std::map<std::string, std::int64_t>, std::string) override { saw("converting"); }
    void purchased(std::string, double, std::string, std::string, std::string) override { saw("purchased"); }
    void logPurchase(float, std::string, Values) override { saw("purchase log"); }
    Services services() {
        return {*this, preferences,   *this, device,    log,   keyStore,    reachability,
                urls,  notifications, *this, analytics, *this, crashReports};
    }
};
struct WitnessScreen : Component, IScreenPopups {
    Witness* witness = nullptr;
    bool isAnyOpen() const override { return false; }
    void setupLoadingScreen(bool isOn) override { witness->saw(isOn ? "loading" : "loaded"); }
    void showNoInternetConnection() override {}
    void showErrorPopup(std::string_view text, const ProductData*) override { witness->saw(text); }
    void showMandatoryUpdate() override {}
    bool startProgressSelection(const PlayerData&, const PlayerData&, std::function<void(bool)>) override { return false; }
};

class Purchase : public testing::Test {
protected:
    Purchase() { start(); }
    ~Purchase() override { GameSession::destroyInstance(); }
    void start() {
        app = std::make_unique<App>(witness.services());
        registerGame();
        GameSession::createInstance();
        app->run(.5f, FRAME);
    }
    void killAndStart(std::map<std::string, std::string> disk) {
        app.reset();
        witness.MemoryFiles::contents = std::move(disk);
        start();
    }
    void take(std::string_view pack) {
        Object::create("Screen").add<WitnessScreen>().witness = &witness;
        service<IPlayerCoinsManager>().currencyChanges.add([&, known = GameSession::Instance()->GetCoins()](int total) mutable {
            if (std::exchange(known, total) < total) witness.saw("coins");
        });
        witness.log.written.add([&](LogLevel, std::string_view line) {
            if (line.starts_with("[TrackingSystem] ")) witness.saw(line.substr(17));
        });
        witness.steps.clear(), witness.disk.clear();
        service<ShopManager>().InitiatePurchase(std::string(pack), [&] { witness.saw("offer is taken"); });
    }
    static std::vector<int> owned() { return service<IPlayerPersistenceManager>().player()->countBelongings(); }

    Witness witness;
    PlayedServer server{witness};
    std::unique_ptr<App> app;
};

}

TEST_F(Purchase, TakesItsStepsInOrder) {
    take("editor.coins500");
    EXPECT_EQ(witness.steps,
              (std::vector<std::string>{"loading", "coins", "profile is saved", "disk has it", "COINS_GAINED",
                                        "PURCHASE_COMPLETED", "balancing", "profile is saved", "upload", "Purchase complete",
                                        "converting", "loaded", "offer is taken", "purchase log", "purchased"}));
}

TEST_F(Purchase, OutlivesAKillWholeOrNotAtAll) {
    const std::vector<int> before = owned();
    const server::World unaware = server.world; // of the purchase
    take("editor.starter_pack");
    const std::vector<int> after = owned();
    EXPECT_NE(before, after);
    for (int frame = 0; frame < 4; ++frame) app->step(FRAME), witness.saw("a frame later"); // the server hears and answers
    const auto disk = witness.disk;
    const auto steps = witness.steps;
    const server::World told = server.world;
    const auto saved = std::ranges::find(steps, "profile is saved") - steps.begin();
    const auto uploaded = std::ranges::find(steps, "upload") - steps.begin();
    for (std::ptrdiff_t killed = 0; killed < std::ssize(disk); ++killed) {
        server.world = killed > uploaded ? told : unaware;
        killAndStart(disk[static_cast<std::size_t>(killed)]);
        EXPECT_EQ(owned(), killed > saved ? after : before) << steps[static_cast<std::size_t>(killed)];
    }
}

TEST_F(ShopTest, DocumentsThatComeLateReachTheOpenGame) {
    GameSession::Instance()->saveData(); // who has a game doesn't wait for them
    GameSession::destroyInstance();
    server.world.library.addDocument(R"({"name":"shop","version":9,"items":[{"editorPurchaseId":"late"}]})");
    server.answer({.command = "getConfigs", .times = 1, .hold = true});
    start();
    wait(1.5f);
    EXPECT_FALSE(service<ShopManager>().priceOf("late"));
    server.release();
    wait(.5f);
    EXPECT_TRUE(service<ShopManager>().priceOf("late"));
}

TEST_F(ShopTest, APopupTakesThePriceThatItShows) {
    GameSession::Instance()->saveData();
    EconomyConfig dearer = *service<IConfigProvider>().getConfig<EconomyConfig>();
    GameSession::destroyInstance();
    const int shown = dearer.livesBooster;
    ++dearer.version, dearer.livesBooster += 100;
    server.world.library.addDocument(writeJson(dearer));
    server.answer({.command = "getConfigs", .times = 1, .hold = true});
    start();
    enter("TransitionScene", 2);
    service<ILivesManager>().removeLife();
    GameSession::Instance()->AddFreeCoins(10'000);

    auto& popups = part<SimplePopupManager>();
    popups.showPopup<MoreLivesPopup>();
    wait(1);
    server.release();
    wait(1);
    auto& popup = part<MoreLivesPopup>();
    EXPECT_EQ(popup.priceLabel->text, std::to_string(shown));
    const int before = coins();
    popup.buyClicked();
    EXPECT_EQ(before - coins(), shown);
    wait(1);
    ASSERT_FALSE(popup.isActive());

    service<ILivesManager>().removeLife();
    popups.showPopup<MoreLivesPopup>();
    wait(1);
    EXPECT_EQ(popup.priceLabel->text, std::to_string(shown + 100));
}

TEST_F(ShopTest, OfTwoDocumentsThatWaitForAPopupTheNewerIsSold) {
    enter("TransitionScene", 2);
    part<SimplePopupManager>().showPopup<MoreLivesPopup>();
    for (const int version : {8, 9}) {
        const std::string items = concat(R"("items":[{"editorPurchaseId":"pack)", version, R"("}])");
        server.world.library.addDocument(concat(R"({"name":"shop","version":)", version, ',', items, '}'));
        dynamic_cast<ConfigManager&>(service<IConfigProvider>()).updateConfigs();
        wait(1);
    }
    part<SimplePopupManager>().hidePopup<MoreLivesPopup>();
    wait(1);
    EXPECT_TRUE(service<ShopManager>().priceOf("pack9"));
    EXPECT_TRUE(app.files.contents.contains("/cache/Configs/shop_9.cache"));
}

TEST_F(ShopTest, DocumentsThatCantBeSoldDontStopTheGame) {
    const std::size_t packs = service<ShopManager>().getProducts().size();
    GameSession::destroyInstance();
    server.world.library.addDocument(
        R"({"name":"shop","version":9,"items":[{"editorPurchaseId":"a"},{"editorPurchaseId":"a"}]})");
    start();
    EXPECT_TRUE(app.log.has("two packs have the product id a"));
    EXPECT_EQ(service<ShopManager>().getProducts().size(), packs);
    EXPECT_TRUE(GameSession::Instance()->isAuthProcessComplete());
}

TEST_F(ShopTest, AnOfferGivesWhatItShowsWhateverTheServerSends) {
    enter("TransitionScene", 2);
    const std::size_t packs = service<ShopManager>().getProducts().size();
    auto& popups = part<SimplePopupManager>();
    int version = 1;
    const auto send = [&](std::string_view name, std::string_view members) {
        server.world.library.addDocument(concat(R"({"name":")", name, R"(","version":)", ++version, ',', members, '}'));
    };
    const auto sendOffer = [&](std::string_view name, std::string_view id) { // without a regular price
        send(name, concat(R"("iconId":1,"rewardId":105,"editorPurchaseId":")", id, '"'));
    };
    const struct {
        const char *shop, *weekly;
        int given;
    } CASES[] = {
        {R"({"applePurchaseId":"a"},{"applePurchaseId":"b"})", "editor.weekly_offer", 9000},
        {R"({"editorPurchaseId":"a"},{"editorPurchaseId":"a"})", "editor.weekly_offer", 9000},
        {R"({"editorPurchaseId":"a"})", "editor.starter_pack", 2000},
    };
    for (const auto& [shop, weekly, given] : CASES) {
        SCOPED_TRACE(concat(shop, weekly));
        send("shop", concat(R"("items":[)", shop, ']'));
        sendOffer("starterPack", "editor.starter_pack");
        sendOffer("weeklyOffer", weekly);
        server.answer({.command = "getConfigs", .times = 2, .hold = true}); // the second question comes before the first answer
        for (int question = 0; question < 2; ++question) {
            dynamic_cast<ConfigManager&>(service<IConfigProvider>()).updateConfigs();
            wait(.1f);
        }
        server.release();
        wait(1);
        EXPECT_TRUE(service<ShopManager>().priceOf("editor.coins500")) << "the shop isn't empty";
        popups.showPopup<StarterPackPopup>();
        wait(1);
        const auto texts = part<StarterPackPopup>().object().findAll<Text>();
        EXPECT_EQ(std::ranges::count(texts, std::to_string(given), &Text::text), 1);
        const int before = coins();
        part<StarterPackPopup>().buy();
        EXPECT_EQ(coins() - before, given);
        popups.hidePopup<ErrorPopup>(), popups.hidePopup<StarterPackPopup>();
        wait(1);
    }
    EXPECT_EQ(service<ShopManager>().getProducts().size(), packs);
}
