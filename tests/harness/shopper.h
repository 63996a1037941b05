#pragma once

#include <gtest/gtest.h>

#include "game/app/managers.h"
#include "game/data/game_data.h"
#include "game/data/static.h"
#include "game/services/monetization/advertisements.h"
#include "game/services/monetization/purchaser.h"
#include "harness/world.h"
#include "platform/io/preferences.h"

// A store that does nothing until the test answers for it.
struct FakeStore : Store {
    void Initialize(const std::vector<std::string>& productIds, StoreListener& newListener) override {
        ++initializations;
        listener = &newListener;
        for (const std::string& id : productIds) products.push_back({id, "1,00 €"});
    }
    void Buy(const std::string& productId, const std::string& payload) override {
        requests.push_back({"t" + std::to_string(requests.size()), productId, payload});
    }
    void Finish(const std::string& transactionId) override { finished.push_back(transactionId); }

    static FakeStore& Connect() {
        auto store = std::make_unique<FakeStore>();
        FakeStore& connected = *store;
        Purchaser::Instance().Connect(std::move(store));
        return connected;
    }
    FakeStore& Ready() {
        listener->OnInitialized(products);
        return *this;
    }

    StoreListener* listener = nullptr;
    int initializations = 0;
    std::vector<StoreProduct> products;
    std::vector<StoreTransaction> requests;
    std::vector<std::string> finished;
};

// Watches the trailer to its end, or gives up at once.
inline void WatchVideo(World& world, bool toTheEnd) {
    Node* screen = Scene::Find("Screen(Clone)");
    ASSERT_TRUE(screen) << "no video is playing";
    world.Run(toTheEnd ? 30.5f : 1);
    world.Tap(screen->Child("Top/Plate/Close"));
    world.Run(0.3f);
    if (!toTheEnd) world.Tap(screen->Child("Leave/Frame/GiveUp"));
    world.Run(0.3f);
}

// A player at home who has unlocked the shop, and holds no free box.
struct ShopperTest : testing::Test {
    ShopperTest() {
        constexpr int levelsWon = 24;
        for (int level = 1; level <= levelsWon; ++level)
            Save().UpdateLevelProgress(level, true, true, true, true, false);
        Save().SetCurrentLevelUnlock(levelsWon);
        Save().AddFreeSupplyBox(-Save().GetNumberSupplyBox());
        for (const char* piece : {"SPITFIRE_PIECES", "REDTAIL_PIECES"}) Save().SetItemQuantity(piece, 0);
        Save().SetFirstTimeProgression("UNLOCK_UPGRADESHIP");
        world.Run(0.1f);
    }

    static int Held(ITEM_NAME item) { return Save().GetNumberItemRemainSupplyShop(item); }
    static void SetCrystals(int amount) { Save().AddCrystal(amount - Save().Crystal()); }

    void GoHome() {
        world.LoadScene("HomeScene");
        world.Run(0.3f);
    }

    // Ends the process without a chance to save, and starts it again.
    static void Kill() {
        Scene::Clear();
        Preferences::Load();
        CreateManagers();
    }

    // Taps a node inside a screen, and lets transitions finish.
    void Tap(const Component* screen, std::string_view path) {
        ASSERT_TRUE(screen) << path;
        ASSERT_TRUE(screen->GetNode()->Child(path)) << path;
        world.Tap(screen->GetNode()->Child(path));
        world.Run(0.3f);
    }

    void WatchVideo(bool toTheEnd) { ::WatchVideo(world, toTheEnd); }

    World world;
};
