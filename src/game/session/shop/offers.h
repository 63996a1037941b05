#pragma once

#include <optional>

#include "game/session/shop/packs.h"

// The rules of limited-time offers. Each kind of pack has one clock, which starts when the pack is first considered.
// It can be offered once before its lifetime ends, and again after its cooldown.
class Offers {
public:
    using Pack = ItemCrystalsPacksData;

    // The packs that may come up on that screen. Starts their clocks and binds evolve packs to the selected ship.
    static std::vector<const Pack*> GetListItemCanOffer(ScreenOffer screen);
    // Picks the pack to show now, if any, records that it was offered and updates the home screen's pack button.
    static const Pack* Choose(ScreenOffer screen);
    static void SelectPackInHomeDefault();   // for the button, while there is no offer

    // The pack at the top of the shop, if any.
    static const Pack* SelectPackBig();
    // Seconds left, 0 if its offer has ended or never began. Packs without a lifetime give nullopt.
    static std::optional<int> TimeLeft(const Pack& pack);
    static bool IsOnSale(const Pack& pack);

    static int BoundShip(TypeCrystalsPacks kind);   // -1 if there is none
    static void MarkBought(TypeCrystalsPacks kind);
    // Ends the offers whose time is up, and restarts those whose cooldown has passed.
    static void Update();

private:
    static const Pack* ChooseReminder();
};
