#pragma once

#include "game/screens/results/pausing_popup.h"
#include "platform/graphics/sprite.h"
#include "platform/graphics/text.h"
#include "platform/ui/button.h"

// The revive offer after the player dies: five seconds to revive for crystals, for a video or for free. In hard mode
// the player picks another ship instead, without a countdown.
class PopupDieCountDown : public PausingPopup {
public:
    void Init();   // resets for a new battle
    // Called after a death, and again after a crystal purchase, then without the countdown.
    void ShowPopupDieCountDown(bool increasePrice, bool isPurchase);

    void Revive_OnClick() { CrystalRevive(); }
    void CrystalRevive();
    void ReviveAds();
    void Surrender_OnClick();
    void BuyCrystalOnclick();
    void SelectShip(int shipId);

    float priceRevive = 1;   // crystals
    int numRevive = 0;       // in this battle
    bool useFreeRevive = false;

    void Update() override;

private:
    void SetPrice();
    void ShowPrice();
    void OfferVideo(bool isFirst);
    void SetButton();
    void StopCountDown();
    void ShowTime();
    void CompleteRevive(bool byVideo, int price);
    void EndBattle();

    // Hard mode only. Returns false if no ship is left.
    bool SetPopupSelectShip(bool blockShip);
    void CreateShipCells();
    Coroutine AutoSelectShip();
    Node* Cell(int shipId) const { return shipSelectContainer->Child(std::to_string(shipId)); }

    bool canCountDown = false;
    float timeCountDown = 5;             // s of real time
    int reviveSelectedShipId = -1;       // -1: none yet
    int playableShipCount = 1;           // in hard mode: not lost in this battle
    std::vector<int> shipPowerSortIds;   // the other ships, strongest first

    Text *lb_countDown = nullptr, *lbl_revive_ask = nullptr, *txt_crystal = nullptr, *txt_revive = nullptr;
    Node* dial = nullptr;
    Sprite *dialFill = nullptr, *dialFillLate = nullptr;
    Button *btn_Revive = nullptr, *btn_ReviveAds = nullptr, *btn_Surrender = nullptr, *btBuyIap = nullptr;
    Node *priceLabel = nullptr, *freeLabel = nullptr, *ticketLabel = nullptr;
    Text *lb_price_revive = nullptr, *numberCrystalIap = nullptr, *priceIap = nullptr;
    Node *chooseShipDialog = nullptr, *shipSelectContainer = nullptr;

    METHODS(Revive_OnClick, ReviveAds, Surrender_OnClick, BuyCrystalOnclick)
    PROPERTIES(PausingPopup, lb_countDown, lbl_revive_ask, txt_crystal, txt_revive, dial, dialFill, dialFillLate,
               btn_Revive, btn_ReviveAds, btn_Surrender, btBuyIap, priceLabel, freeLabel, ticketLabel, lb_price_revive,
               numberCrystalIap, priceIap, chooseShipDialog, shipSelectContainer)
};
