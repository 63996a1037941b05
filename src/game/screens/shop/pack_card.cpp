#include "game/screens/shop/pack_card.h"

#include "game/core/ui_localization.h"
#include "game/data/game_data.h"
#include "game/data/static.h"
#include "game/screens/hangar/craft.h"
#include "game/screens/rewards/reward_cell.h"
#include "game/screens/shop/popup_confirm_pack.h"
#include "game/session/shop/offers.h"

void PackCard::Show(const ItemCrystalsPacksData& shown) {
    pack = &shown;
    picture->SetPicture(pack->picture);
    if (title) title->text = UILocalization::GetLocalizedValue(pack->name);
    // Evolve packs come in two sizes with one picture.
    if (title && pack->IsEvolvePack()) title->text += FormatText(" ×{0}", {pack->Contents().front().sumReward});
    if (description) description->text = UILocalization::GetLocalizedValue(pack->DescriptionKey());
    if (contents) RewardCell::Fill(*contents, pack->Contents());
    if (shipBefore && shipAfter) ShowShips();
    if (crystals) ShowCrystals();
    Update();
}

void PackCard::ShowShips() {
    const int shipId = pack->ShipId();   // -1 for other packs, and for those that no ship needs any more
    shipBefore->GetNode()->SetActive(shipId >= 0);
    shipAfter->GetNode()->SetActive(shipId >= 0);
    if (shipId < 0) return;
    Craft ship = Craft::Ship(shipId);
    shipBefore->SetPicture(ship.Portrait());
    ++ship.form;
    shipAfter->SetPicture(ship.Portrait());
}

void PackCard::ShowCrystals() {
    std::vector<UIReward> rewards = pack->Contents();
    crystals->text = FormatAmount(rewards.front().sumReward);
    if (!extraBoxes) return;
    extraBoxes->GetNode()->Parent()->SetActive(rewards.size() > 1);
    extraBoxes->text = FormatText("+{0}", {rewards.back().sumReward});
}

void PackCard::Update() {
    if (!pack) return;
    price->text = Purchaser::GetPriceLocalProduct(pack->mProductId);
    if (countdown) {
        int seconds = Offers::TimeLeft(*pack).value_or(0);
        countdown->GetNode()->Parent()->SetActive(seconds > 0);
        countdown->text = Static::FormatTimeLong(seconds);
    }
    if (licenseTime) {
        bool isRunning = pack->IsRunningLicense();
        price->GetNode()->Parent()->SetActive(!isRunning);
        licenseTime->GetNode()->Parent()->SetActive(isRunning);
        if (isRunning) licenseTime->text = Save().GetTimeBonusSubscriptionRemain();
    }
}

void PackCard::Confirm() {
    if (!pack->IsRunningLicense()) PopupConfirmPack::Open(*pack);
}

COMPONENT(PackCard)
